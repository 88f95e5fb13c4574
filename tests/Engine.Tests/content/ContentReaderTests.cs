/*
 * Plants JSON files in a temporary folder, reads them and checks the records or the list of
 * mistakes. The classes at the end are what the files fill: Monster has a file for each record,
 * Price has many in one file under their names, and Habit is chosen by "kind". Reading doesn't
 * stop at a mistake, so one test gives a dozen wrong files to a single read.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class ContentReaderTests : IDisposable
{
    readonly PlantedContent _folder = new();

    public void Dispose() => _folder.Dispose();

    [Fact]
    public void Records_are_filled_and_refer_to_each_other_in_circles()
    {
        // The bat lies one folder deeper but is still called "bat". It and the rat name each
        // other, so neither could be finished first; the references have to be filled once both
        // are there.
        Content content = _folder
            .With(
                "monsters/cave/bat.json",
                """
                {
                  "speed": 1.5, "element": "Wind", "weakTo": ["Fire", "Ice"], "friend": "rat",
                  "tint": "#ff0000", "at": [1, 2],
                  "habit": { "kind": "Sleeps", "hours": 3 }, "drops": { "coin": 2 }, "names": ["a", "b"]
                }
                """
            )
            .With(
                "monsters/rat.json",
                """{ "speed": 1, "friend": "bat", "weakTo": "Fire|Wind", "habit": { "kind": "Roams" } }"""
            )
            .With("prices/shop.json", """{ "sword": { "coins": 100 }, "bow": { "coins": 80 } }""")
            .Read();
        Assert.Empty(content.Mistakes);
        Monster bat = content.Get<Monster>("bat"),
            rat = content.Get<Monster>("rat");
        Assert.Same(bat, rat.friend);
        Assert.Same(rat, bat.friend);
        // Flags can be given as a list or as one text with bars between them.
        Assert.Equal(
            (1.5f, Element.Wind, Element.Fire | Element.Ice, Element.Fire | Element.Wind),
            (bat.speed, bat.element, bat.weakTo, rat.weakTo)
        );
        Assert.Equal(
            (new Color(1, 0, 0), new Vector2(1, 2), 3, 2),
            (bat.tint, bat.at, Assert.IsType<Sleeps>(bat.habit).hours, bat.drops["coin"])
        );
        Assert.Equal(["a", "b"], bat.names);
        // The names are the keys in the file, in the order in which they stand there.
        Assert.Equal(["sword", "bow"], content.All<Price>().Select(price => price.Name));
        Assert.Null(content.Find<Monster>("wolf"));
    }

    [Fact]
    public void Hidden_files_and_links_that_lead_nowhere_are_no_content()
    {
        // The hidden files are cut off or repeat a name, so reading one of them would show as a
        // mistake or as a translation.
        _folder
            .With("monsters/wolf.json", """{ "speed": 1 }""")
            .With("monsters/.wolf.json", "{ cut o")
            .With("monsters/.old/wolf.json", """{ "speed": 2 }""")
            .With(".editor/workspace.xml", "<cut o")
            .With("texts/.old/wolf.json", """{ "wolf": { "ko": "늑대", "en": "Wolf" } }""");
        File.CreateSymbolicLink(Path.Combine(_folder.FullPath, "monsters", "fox.json"), "gone.json");
        Content content = _folder.Read(new TemplateFormat());
        Assert.Empty(content.Mistakes);
        Assert.Empty(Translations.Whole(content, GameLanguage.English));
    }

    /// <summary>
    /// The texts are laid out so that the line tells where the reader looked: a wrong value is told
    /// at its own line, and a missing field at the line where the object starts, which is 2 in
    /// c.json because of the blank line before it.
    /// </summary>
    [Fact]
    public void All_mistakes_of_all_files_are_listed_with_their_lines()
    {
        (string File, string Text, string Mistake)[] wrong =
        [
            ("monsters/a.json", "{\n  \"speed\": \"fast\"\n}", "2: speed: expected a number, found \"fast\""),
            (
                "monsters/b.json",
                "{\n  \"speed\": 1,\n  \"sped\": 2\n}",
                "3: Monster has no field \"sped\"; it has speed, element, weakTo, friend, tint, at, habit, drops, names"
            ),
            ("monsters/c.json", "\n{ \"element\": \"Fire\" }", "2: Monster needs speed (a number)"),
            (
                "monsters/d.json",
                "{\n  \"speed\": 1,\n  \"element\": \"Fyre\"\n}",
                "3: element: expected any of Fire, Ice, Wind, found \"Fyre\""
            ),
            (
                "monsters/e.json",
                "{\n  \"speed\": 1,\n\n  \"friend\": \"nobody\"\n}",
                "4: friend: there is no Monster \"nobody\""
            ),
            (
                "monsters/f.json",
                "{\n  \"speed\": 1\n  \"element\": 2\n}",
                "3: no proper JSON: '\"' is invalid after a value. Expected either ',', '}', or ']'."
            ),
            (
                "monsters/g.json",
                "{\n  \"speed\": 1,\n  \"habit\": { \"kind\": \"Monster\" }\n}",
                "3: Monster is no Habit"
            ),
            (
                "monsters/h.json",
                "{\n  \"speed\": 1,\n  \"habit\": {\n    \"kind\": \"Sleeps\", \"hours\": 2.5 }\n}",
                "4: hours: expected a whole number, found 2.5"
            ),
            ("monsters/i.json", "{\n  \"speed\": -1\n}", "2: speed: expected speed >= 0, found -1"),
            (
                "monsters/j.json",
                "{\n  \"speed\": 1,\n  \"at\": \"1,5 2\"\n}",
                "3: at: expected 2 numbers, found \"1,5 2\""
            ),
            (
                "prices/j.json",
                "{\n  \"bow\": { \"coins\": 1 },\n  \"bow\": { \"coins\": 2 }\n}",
                "3: there is another Price \"bow\"; names are given once"
            ),
            ("prices/k.json", "\n[]", "2: expected an object with a Price for each name, found a list"),
        ];
        foreach ((string file, string text, _) in wrong)
            _folder.With(file, text);
        // Compared in order, so the wrong files have to stand in the table in the order in which
        // they are reported, which is by path.
        Assert.Equal(
            wrong.Select(one => $"{one.File}:{one.Mistake}"),
            _folder.Read().Mistakes.Select(mistake => mistake.ToString())
        );
    }

    [Flags]
    public enum Element
    {
        /// <summary>
        /// Powers of two, so that several fit in one value: Fire and Wind together are 5.
        /// </summary>
        Fire = 1,
        Ice = 2,
        Wind = 4,
    }

    [Folder("monsters")]
    public sealed class Monster : ContentRecord, IChecked
    {
        /// <summary>
        /// The message for an unknown field lists these fields in the order in which they are
        /// declared, so moving or adding one changes the text expected for b.json.
        /// </summary>
        public required float speed;
        public Element element,
            weakTo;
        public Monster? friend;
        public Color tint = Color.White;
        public Vector2 at;
        public Habit? habit;
        public Dictionary<string, int> drops = [];
        public string[] names = [];

        /// <summary>
        /// The mistake expected for i.json repeats this condition word for word.
        /// </summary>
        public void Check(ContentCheck check) => check.That(speed >= 0, speed);
    }

    [Folder("prices", Many = true)]
    public sealed class Price : ContentRecord
    {
        public required int coins;
    }

    /// <summary>
    /// The "kind" in a file has to name a class below this one; Monster is a class too, but is
    /// refused.
    /// </summary>
    public abstract class Habit;

    public sealed class Roams : Habit;

    public sealed class Sleeps : Habit
    {
        public required int hours;
    }
}
