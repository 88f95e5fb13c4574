/*
 * Reads a content folder once, saves a file again with another text and has the same reader take
 * in that one file. ReadAgain answers with the records that changed and the mistakes it found.
 * Records are changed in place, so whoever got one before the save sees the new values, and a file
 * with a mistake changes nothing.
 */
using Engine;
using Xunit;

public sealed class ReadAgainTests : IDisposable
{
    readonly PlantedContent _folder = new();

    public void Dispose() => _folder.Dispose();

    [Fact]
    public void A_saved_record_changes_for_all_who_hold_it()
    {
        ContentReader reader = _folder
            .With("monsters/bat.json", """{ "speed": 1, "friend": "rat" }""")
            .With("monsters/rat.json", """{ "speed": 1, "friend": "bat" }""")
            .Reader();
        Content content = reader.Read();
        ContentReaderTests.Monster bat = content.Get<ContentReaderTests.Monster>("bat");

        _folder.With("monsters/bat.json", """{ "speed": 2, "friend": "bat" }""");
        Assert.Equal([bat], reader.ReadAgain("monsters/bat.json").Changed);
        // The bat is now its own friend, and the rat, whose file was left alone, still holds the
        // same bat.
        Assert.Equal((2, bat, bat), (bat.speed, bat.friend, content.Get<ContentReaderTests.Monster>("rat").friend));

        _folder
            .With("monsters/bat.json", """{ "speed": 3, "friend": "nobody" }""")
            .With("monsters/cat.json", """{ "speed": 4 }""");
        Assert.Equal(
            ["monsters/bat.json:1: friend: there is no Monster \"nobody\""],
            reader.ReadAgain("monsters/bat.json").Mistakes.Select(mistake => mistake.ToString())
        );
        // The speed of 3 was right, but the wrong friend in the same file keeps it out.
        Assert.Equal((2, bat), (bat.speed, bat.friend));
        // The cat wasn't there at the first read and is added now.
        reader.ReadAgain("monsters/cat.json");
        Assert.Equal(4, content.Get<ContentReaderTests.Monster>("cat").speed);
    }

    [Fact]
    public void A_saved_template_changes_those_that_hold_it()
    {
        ContentReader reader = _folder
            .With("row.xml", """<Box size="1 1"/>""")
            .With("list.xml", "<Box><Row/></Box>")
            .With("other.xml", "<Box/>")
            .Reader(new TemplateFormat());
        Content content = reader.Read();
        Template list = content.Get<Template>("list"),
            row = content.Get<Template>("row");
        using var game = new Game(log: new TestLog());

        _folder.With("row.xml", """<Box size="2 2"/>""");
        // The file of the list wasn't saved, but it holds a row, so it is renewed after the row;
        // "other" holds none and is left out.
        Assert.Equal([row, list], reader.ReadAgain("row.xml").Changed);
        Assert.Equal(2, list.Copy().Children[0].Get<Box>().size.X);

        _folder.With("row.xml", """<Box size="3 3" colour="red"/>""");
        Assert.Single(reader.ReadAgain("row.xml").Mistakes);
        Assert.Equal(2, list.Copy().Children[0].Get<Box>().size.X);
    }

    [Fact]
    public void A_saved_template_changes_those_in_other_pictures()
    {
        Picture red = new("red", default, null, null, null),
            blue = new("blue", default, null, null, null);
        ContentReader reader = _folder
            .With("pot.xml", """<Object scale="1"><Object name="Look"><Sprite picture="red"/></Object></Object>""")
            .Reader(new TemplateFormat())
            .Names<Picture>(_ => red);
        Template pot = reader.Read().Get<Template>("pot"),
            other = pot.With(blue);
        using var game = new Game(log: new TestLog());
        // Asking twice for the same picture gives the same template, not another one.
        Assert.Same(other, pot.With(blue));
        Assert.Equal(
            (red, blue),
            (pot.Copy().GetInChildren<Sprite>().picture, other.Copy().GetInChildren<Sprite>().picture)
        );

        _folder.With("pot.xml", """<Object scale="2"><Object name="Look"><Sprite picture="red"/></Object></Object>""");
        Assert.Empty(reader.ReadAgain("pot.xml").Mistakes);
        // The new scale comes through from the file, while the picture stays the blue one that was
        // asked for.
        Assert.Equal((2, blue), (other.Copy().LocalScale.X, other.Copy().GetInChildren<Sprite>().picture));
    }
}
