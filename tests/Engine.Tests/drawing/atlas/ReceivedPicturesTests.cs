using Engine;
using SkiaSharp;
using Xunit;

public sealed class ReceivedPicturesTests
{
    readonly TestSurface _surface = new();

    [Theory]
    [InlineData(300, 100, 300, 100)]
    [InlineData(2048, 1024, 1024, 512)]
    public async Task A_picture_that_arrives_as_bytes_can_be_shown(
        int width,
        int height,
        float shownWidth,
        float shownHeight
    )
    {
        Picture? picture = await new ReceivedPictures(_surface).Add("banner", Png(width, height));
        Assert.Equal(
            (shownWidth, shownHeight, ISurface.ReceivedPage),
            (picture.Width, picture.Height, picture.Sprite.Value.Page)
        );
        Assert.Equal([ISurface.ReceivedPage], _surface.LetterPages);
    }

    [Fact]
    public async Task What_is_no_picture_or_finds_no_room_is_none()
    {
        var pictures = new ReceivedPictures(_surface);
        Assert.Null(await pictures.Add("broken", Png(300, 300).AsMemory(0, 200)));
        Assert.Null(await pictures.Add("text", "no picture"u8.ToArray()));
        var shown = new List<Picture>();
        while (await pictures.Add("large", Png(1000, 1000)) is { } picture)
            shown.Add(picture);
        Assert.Equal(4, shown.Count);
        pictures.Remove(shown[2]);
        Assert.Equal(shown[2].Sprite, (await pictures.Add("next", Png(1000, 1000)))?.Sprite);
    }

    static byte[] Png(int width, int height)
    {
        using var bitmap = new SKBitmap(width, height);
        bitmap.Erase(SKColors.Orange);
        return bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }
}
