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
        Picture star = Find("icons/star"),
            sword = Find("icons/sword");
        var catalog = new UiSpriteCatalog
        {
            defaultSprite = star,
            categorizedEntries =
            [
                new() { items = [new() { key = "empty" }, new() { key = "season 1", sprite = sword }] },
            ],
        };
        Assert.Same(Find(found), catalog.GetPassThumbnail(key));

        static Picture Find(string name) =>
            Game.Of<PictureBook>().Find(name, out Picture? picture) ? picture : throw new KeyNotFoundException(name);
    }
}
