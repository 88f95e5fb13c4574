/*
 * Plants one mistake at a time into a copy of the warrior's picture and expects the checker to
 * report that one alone, near the place where it was planted. The unchanged pictures are checked
 * as well and must give none, since a mistake already in the warrior would turn up in the other
 * test too.
 */
using Xunit;

public sealed class CheckTests
{
    /// <summary>
    /// In the scaled case the stroke stays at 5.4, but the transform halves it to 2.7, so widths
    /// are measured after scaling.
    /// </summary>
    [Theory]
    [InlineData("fill=\"#3f7ee8\"/>", "fill=\"#3f7ee9\"/>", "the colour #3f7ee9 is not on the palette")]
    [InlineData(
        "shadow\">\n    <circle id=\"shadow-pivot\"",
        "ground\">\n    <circle id=\"ground-pivot\"",
        "the figure has no shadow"
    )]
    [InlineData("<g id=\"face-hurt\" ", "<g id=\"face-sad\" ", "the figure has no face-hurt")]
    [InlineData("id=\"head-pivot\"", "id=\"neck\"", "the part \"head\" has no circle \"head-pivot\"")]
    [InlineData("<g id=\"helmet\">", "<g id=\"fringe\">", "the id \"fringe\" is there twice")]
    [InlineData(
        "stroke-width=\"5.4\"",
        "stroke-width=\"6\"",
        "an outline is 6 wide instead of 5.4, or 3.4 to 4.6 inside the silhouette"
    )]
    [InlineData(
        "<g id=\"blade\">",
        "<g id=\"blade\" transform=\"scale(0.5)\">",
        "an outline is 2.7 wide instead of 5.4, or 3.4 to 4.6 inside the silhouette"
    )]
    [InlineData(
        "<g id=\"shadow\">",
        "<path d=\"M0 0H9V9Z\" fill=\"#ffffff\"/><g id=\"shadow\">",
        "a shape lies outside of all parts and would stay behind when the figure moves"
    )]
    [InlineData(
        "xlink:href=\"#blade-edge\" fill=\"none\"",
        "xlink:href=\"#edge\" fill=\"none\"",
        "nothing has the id \"edge\""
    )]
    [InlineData(
        "<ellipse cx=\"5\"",
        "<ellipse id=\"spot\" cx=\"5\" style=\"fill:red\"",
        "the colour red is not on the palette"
    )]
    [InlineData(
        "<ellipse cx=\"5\"",
        "<ellipse id=\"spot\" cx=\"5\" style=\"fill:none; flood-color: red\"",
        "the colour red is not on the palette"
    )]
    public void A_planted_mistake_is_found_and_nothing_else(string drawn, string planted, string mistake)
    {
        ArtFolder art = ArtFolder.Find();
        string text = File.ReadAllText(Path.Combine(art.Folder, "heroes", "warrior.svg"));
        int place = text.IndexOf(drawn, StringComparison.Ordinal);
        using var folder = new TestFolder();
        string file = folder["warrior.svg"];
        // The first place with the drawn text is replaced. If the picture no longer contains it,
        // place is -1 and the slice throws, so a case can't pass by planting nothing.
        File.WriteAllText(file, text[..place] + planted + text[(place + drawn.Length)..]);

        (int line, string found) = Assert.Single(
            Check.In(new SourcePicture("heroes/warrior", file), art.ReadPalette(), Check.PartNames(art)).Distinct()
        );
        Assert.Equal(mistake, found);
        // The line of the change is one more than the number of line breaks before it, so a
        // difference of 1 is that very line. What the figure lacks isn't held to a line.
        if (!found.StartsWith("the figure has no"))
            Assert.InRange(line - text[..place].Count(c => c == '\n'), 0, 9);
    }

    [Fact]
    public void The_games_own_pictures_have_no_mistakes() => Assert.Equal(0, Check.Run([]));
}
