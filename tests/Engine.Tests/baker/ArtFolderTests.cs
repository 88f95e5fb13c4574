/*
 * Checks what an ArtFolder reads beside the drawings and how it reports what is wrong there. Each
 * test plants a small folder of its own with recolours, slices and clips. Where mistakes are
 * expected, Mistakes reads the folder, demands a FormatException and splits its message into one
 * entry for each mistake.
 */
using Engine;
using Xunit;

public sealed class ArtFolderTests
{
    [Fact]
    public void A_frame_is_cut_where_its_file_says()
    {
        using var folder = new PlantedContent();
        folder
            .With("recolours.json", "{}")
            .With("ui/slices.json", """{ "panel": { "left": 1, "top": 2, "right": 3, "bottom": 4 } }""")
            .With("clips/blob.json", """{ "build": "blob", "parts": [], "clips": {} }""");
        // The file names only "panel"; the folder in which it lies is put before that.
        Assert.Equal(new Slices(1, 2, 3, 4), new ArtFolder(folder.FullPath).Slices["ui/panel"]);
    }

    [Fact]
    public void All_that_is_wrong_beside_the_drawings_is_listed_with_its_line()
    {
        using var folder = new PlantedContent();
        folder
            .With("props/pot.svg", "<svg/>")
            .With(
                "recolours.json",
                "{\n  \"red-pot\": { \"picture\": \"props/pot\" },\n  \"red-pan\": { \"picture\": \"props/pan\" }\n}"
            )
            .With("ui/slices.json", "{\n  \"panel\": { \"left\": 1 }\n}")
            .With(
                "clips/blob.json",
                "{\n  \"build\": \"blob\", \"parts\": [],\n  \"clips\": {\n    \"hop\": { \"length\": 0 }\n  }\n}"
            );
        // One mistake in each of three files, all told by one exception, so reading goes on after
        // the first. "red-pot" is not among them, since its drawing was planted. The number is the
        // line of the faulty entry: "red-pan" stands in the third.
        Assert.Equal(
            [
                "recolours.json(3): error : \"red-pan\": there is no picture \"props/pan\"",
                $"{Path.Combine("ui", "slices.json")}(2): error : \"panel\": something that it needs is missing",
                $"{Path.Combine("clips", "blob.json")}(4): error : Clip \"hop\" of \"blob\": A clip must be longer "
                    + "than nothing.",
            ],
            Mistakes(folder)
        );
    }

    [Theory]
    [InlineData("{\n  \"build\":\n", "(3): error : ")]
    [InlineData(
        """
            {
              "build": "imp", "parts": [],
              "clips": {
                "grin": {
                  "length": 1,
                  "parts": { "head": { "show": [[0, "calm"]] }, "mask": { "show": [[0, "calm"]] } }
                }
              }
            }
            """,
        "(4): error : Clip \"grin\" of \"imp\": Only one part of a clip can show faces."
    )]
    public void A_wrong_file_of_clips_names_its_line(string clips, string mistake)
    {
        using var folder = new PlantedContent();
        folder.With("recolours.json", "{}").With("ui/slices.json", "{}").With("clips/imp.json", clips);
        // Compares only the beginning, since the reader's own words may follow, but demands that
        // there is just one mistake.
        Assert.StartsWith(Path.Combine("clips", "imp.json") + mistake, Assert.Single(Mistakes(folder)));
    }

    /// <summary>
    /// The path of the folder is cut out, so that the expected texts don't depend on where it was
    /// planted.
    /// </summary>
    static string[] Mistakes(PlantedContent folder) =>
        Assert
            .Throws<FormatException>(() => new ArtFolder(folder.FullPath))
            .Message.Replace(folder.FullPath + Path.DirectorySeparatorChar, "")
            .Split('\n');
}
