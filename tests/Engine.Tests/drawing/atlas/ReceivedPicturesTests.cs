/*
 * Feeds encoded image bytes to ReceivedPictures on a test surface and checks the pictures that
 * come back, or null where none can. The helper Add drives the background work and the game step
 * by hand, so each test reads a finished result. A Game lives as long as each test, because that
 * work is found through it.
 */
using Engine;
using SkiaSharp;
using Xunit;

public sealed class ReceivedPicturesTests : IDisposable
{
    readonly Game _game = new();
    readonly TestSurface _surface = new();
    readonly ReceivedPictures _pictures;

    public ReceivedPicturesTests() => _pictures = new(_surface);

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// A small picture keeps its size, while one of 2044 by 1022 is shown at half of it.
    /// </summary>
    [Theory]
    [InlineData(300, 100, 300, 100)]
    [InlineData(2044, 1022, 1022, 511)]
    public void A_picture_that_arrives_as_bytes_can_be_shown(int width, int height, float shownWidth, float shownHeight)
    {
        Picture? picture = Add("banner", Png(width, height));
        Assert.Equal(
            (shownWidth, shownHeight, ISurface.ReceivedPage),
            (picture.Width, picture.Height, picture.Sprite.Value.Page)
        );
        Assert.Equal([ISurface.ReceivedPage], _surface.LetterPages);
    }

    [Fact]
    public void What_is_no_picture_or_finds_no_room_is_none()
    {
        // Three refusals: a PNG cut off after 200 bytes, bytes that are no image, and a width of
        // 2045, one above the limit of 2044 that Add passes.
        Assert.Null(Add("broken", Png(300, 300).AsMemory(0, 200)));
        Assert.Null(Add("text", "no picture"u8.ToArray()));
        Assert.Null(Add("endless", Png(2045, 1)));
        var shown = new List<Picture>();
        while (Add("large", Png(1024, 1024)) is { } picture)
            shown.Add(picture);
        // Four pictures of this size fit and the fifth gets null, which ends the loop. Removing
        // the third frees its place, and the next picture receives exactly that one.
        Assert.Equal(4, shown.Count);
        _pictures.Remove(shown[2]);
        Assert.Equal(shown[2].Sprite, Add("next", Png(1024, 1024))?.Sprite);
    }

    Picture? Add(string name, ReadOnlyMemory<byte> file)
    {
        Task<Picture?> added = _pictures.Add(name, file, mostReadPixels: 2044);
        // The order matters: the side work is finished first, then a step lets the game take over
        // its result. Only then is the task complete, so Result doesn't block.
        Game.Own<SideWork>().Finish();
        _game.Step();
        Assert.True(added.IsCompletedSuccessfully);
        return added.Result;
    }

    static byte[] Png(int width, int height)
    {
        using var bitmap = new SKBitmap(width, height);
        bitmap.Erase(SKColors.Orange);
        return bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }
}
