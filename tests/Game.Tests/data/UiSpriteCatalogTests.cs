/*
 * Looks up a picture by key without regard to capitals or spaces around it. A key that is null or
 * unknown gives the default picture.
 */
using Engine;
using Xunit;

public sealed class UiSpriteCatalogTests
{
    [Theory]
    [InlineData(" Season 1 ", "icons/sword")]
    [InlineData("empty", "icons/star")]
    [InlineData("unknown", "icons/star")]
    [InlineData(null, "icons/star")]
    public void Pictures_are_found_whatever_the_letters(string? key, string found)
    {
        using GameDriver driver = GameDriver.Start();
        PictureBook pictures = Game.Of<PictureBook>();
        var catalog = new UiSpriteCatalog
        {
            defaultSprite = pictures["icons/star"],
            categorizedEntries =
            [
                new()
                {
                    // The entry "empty" is found but has no sprite, so it has to lead to the
                    // default as well.
                    items = [new() { key = "empty" }, new() { key = "season 1", sprite = pictures["icons/sword"] }],
                },
            ],
        };
        Assert.Same(pictures[found], catalog.GetPassThumbnail(key));
    }
}
