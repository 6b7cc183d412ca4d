#pragma once
#include <chrono>
#include <cstdint>
#include <glm/glm.hpp>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Event.h"
#include "base/Object.h"
#include "platform/render/Bitmap.h"
#include "platform/render/Gl.h"
#include "platform/ui/Fonts.h"

namespace platform {

/// Makes pictures that no file holds: the figure on a card, a portrait. Colours are multiplied by alpha, as they are on
/// a cleared RenderTarget.
class IPictureSource : public virtual base::Object {
public:
    virtual Bitmap MakePicture(std::string_view name, glm::ivec2 pixels) = 0;
};

/// Everything that the user interface draws from textures, kept at exactly the size in which it is seen, so that
/// letters and icons are crisp on every screen. What is asked for is made once. The textures grow with what they hold;
/// when one is full and as large as it may be, the next frame begins a new one: letters are made again as needed, of
/// the pictures those stay that are seen.
class Atlas final : public virtual base::Object {
public:
    /// Needs a living GraphicsDevice.
    Atlas(Fonts& fonts, const ContentPaths& paths);

    struct Letter {
        glm::vec4 Part{0};     // in the texture
        glm::vec2 Size{0};     // pixels; 0: nothing to draw
        glm::vec2 Offset{0};   // from the pen to the upper left corner, y down
    };
    const Letter& FindLetter(FontFace face, std::uint32_t glyph, float pixels, float shift, float outline);

    /// Pictures have numbers, so that a frame compares no texts. A name is
    ///   "sword"              an icon, content/icons/sword.svg: white, drawn in any colour
    ///   "pictures/map.png"   a coloured picture (png or svg) of the content folder
    ///   "card:FireBall"      made by the source named "card"
    int NumberOf(std::string_view name);
    void AddSource(std::string name, base::Ref<IPictureSource> source);

    /// Icons have no colour of their own, and stand among the letters.
    bool IsIcon(int number) const;

    struct Picture {
        glm::vec4 Part{0};
        bool IsIcon = false;
        bool Exists = false;   // false: missing or without room; draw nothing
        const Texture* Alone =
            nullptr;   // a large one has a texture of its own, until it has not been seen for a while
    };
    /// `pixels` is the size on the screen; 0 means the picture's own size. `canWait`: see OpenInSteps.
    const Picture& FindPicture(int number, glm::ivec2 pixels = {}, bool canWait = true);
    /// The largest one of this shape that there is already: it may stand there until its own size is made.
    Picture FindOtherSize(int number, glm::ivec2 pixels);
    /// The size that the file has, {0, 0} if it is missing or can have any size.
    glm::ivec2 OwnSize(int number);
    /// Forgets a made picture whose look has changed.
    void Forget(std::string_view name);

    const Texture& Letters() const { return _letters.Kept; }
    const Texture& Pictures() const { return _pictures.Kept; }

    /// A texture is about to be replaced by a larger one, and the parts in it change: draw now what waits for it.
    base::Event<> Growing;

    /// Call it before drawing: makes room if the frame before found none.
    void BeginFrame();
    /// From now on a frame makes no more pictures than there is time for, icons aside. The others do not exist until a
    /// later one.
    void OpenInSteps() { _opensInSteps = true; }

private:
    struct Sheet {
        Texture Kept;
        glm::ivec2 Next{1};
        int RowHeight = 0;
        bool Full = false;

        std::optional<glm::ivec2> Place(glm::ivec2 size);
    };
    struct Source {
        std::string Name;
        Bitmap Whole;   // a file that was read for its size and is not yet drawn
        glm::ivec2 OwnSize{0};
        bool Missing = false;
    };
    struct KeptPicture {
        Picture Shown;
        std::unique_ptr<Texture> Own;   // of a large one
        std::uint64_t SeenIn = 0;       // frame
        bool IsInSheet() const { return !Shown.IsIcon && !Own; }
    };

    static Texture NewSheet(TextureFormat format, int height);
    /// Its part of the texture; none if there is no room.
    std::optional<glm::vec4> Keep(Sheet& sheet, glm::ivec2 size, const std::uint8_t* pixels);
    void Grow(Sheet& sheet);
    void BeginPicturesAnew();
    KeptPicture Make(int number, glm::ivec2 pixels);
    Bitmap Load(Source& source, glm::ivec2 pixels);

    std::string _folder;
    Fonts& _fonts;
    Sheet _letters, _pictures;
    std::unordered_map<std::uint64_t, Letter> _keptLetters;
    std::unordered_map<std::uint64_t, KeptPicture> _keptPictures;
    std::vector<Source> _sources;
    std::map<std::string, int, std::less<>> _numbers;
    std::map<std::string, base::Ref<IPictureSource>, std::less<>> _makers;
    std::vector<std::uint8_t> _framed;
    std::uint64_t _frame = 0;
    bool _opensInSteps = false;
    bool _arePicturesAsked = false, _makesPictures = false;   // in this frame: for the next one; for the one before it
    std::chrono::steady_clock::duration _spent{0};            // on pictures, in this frame
};

}   // namespace platform
