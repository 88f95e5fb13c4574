/*
 * Writes and reads small nested classes with WireJson and compares the JSON letter for letter, so
 * the order of fields and the form of absent values are part of what is checked. The private types
 * at the end supply the cases: a base class, a class that contains itself, an enum, a struct,
 * lists, a map and members that must not be written. Their initial values matter, since they show
 * up wherever a value is absent or a key is missing.
 */
using Xunit;

public sealed class WireJsonTests
{
    /// <summary>
    /// Writes absent values out in full; the test of maps makes a second one with LeavesOutAbsent
    /// set to compare.
    /// </summary>
    readonly WireJson _json = new();

    /// <summary>
    /// The id is 2^53 + 1, which a double can't hold, so it must not pass through one. NaN has no
    /// form in JSON and becomes 0. A null string, list or Hero is written as an empty or fresh one,
    /// but next stays null, because a fresh Save would contain another Save without end. The field
    /// owner, the constant Version and the property Shown don't appear.
    /// </summary>
    [Fact]
    public void A_record_is_written_with_its_base_first_and_nothing_absent() =>
        Assert.Equal(
            """{"id":9007199254740993,"name":"","hero":"""
                + """{"level":1,"power":0,"kind":2,"place":{"x":1.5,"y":-2}},"rival":"""
                + """{"level":1,"power":0,"kind":2,"place":{"x":0,"y":0}},"past":[],"marks":[],"next":null}""",
            _json.Write(
                new Save
                {
                    id = 9007199254740993,
                    owner = this,
                    hero = new Hero
                    {
                        power = float.NaN,
                        place = new() { x = 1.5f, y = -2 },
                    },
                }
            )
        );

    [Fact]
    public void A_nested_record_comes_back_as_it_was()
    {
        // Holds edge values: the least long, the largest ulong, a quote, a line break, a letter of
        // two UTF-16 units, and a kind of 77 that the enum doesn't name.
        var save = new Save
        {
            id = long.MinValue,
            name = "검 \"sword\" \n😀",
            hero = new Hero
            {
                level = 7,
                power = 0.1f,
                kind = Kind.Archer,
            },
            past = [new Hero { level = 3 }, new Hero { kind = (Kind)77 }],
            marks = [ulong.MaxValue, 1],
            next = new Save { name = "inner", rival = new Hero() },
        };
        string text = _json.Write(save);
        Save back = _json.Read<Save>(text);
        // Save has no equality of its own, so the two are compared by writing the copy again.
        Assert.Equal(text, _json.Write(back));
        Assert.Equal(
            (save.name, 0.1f, (Kind)77, ulong.MaxValue, "inner"),
            (back.name, back.hero.power, back.past[1].kind, back.marks[0], back.next.name)
        );
    }

    [Fact]
    public void Maps_have_any_keys_and_what_is_absent_can_be_left_out()
    {
        // The map's key contains a quote, which has to be escaped in keys as well as in values.
        // The note is absent here and must stay absent when brief writes the shop again.
        const string Text = """{"shelves":{"검 \"":{"level":3,"power":0,"kind":2,"place":{"x":0,"y":0}}}}""";
        var brief = new WireJson { LeavesOutAbsent = true };
        Shop shop = brief.Read<Shop>(Text);
        Assert.Equal(3, shop.shelves["검 \""].level);
        Assert.Equal(Text, brief.Write(shop));
        Assert.Equal("""{"note":"","shelves":{}}""", _json.Write(new Shop()));
        Assert.Empty(_json.Read<Shop>("""{"shelves":{}}""").shelves);
        // Half of a surrogate pair is no letter, so such a key is refused.
        Assert.Throws<WireJsonException>(() => _json.Read<Shop>("""{"shelves":{"\ud800":null}}"""));
    }

    [Fact]
    public void Missing_keys_keep_what_is_there_and_lists_are_replaced()
    {
        var save = new Save
        {
            name = "kept",
            hero = new Hero { level = 5, power = 2 },
            past = [new(), new()],
        };
        Hero hero = save.hero;
        // The number 2e1 is read as the int 20. The null inside past becomes a fresh Hero of level
        // 1, and the two old entries are gone. An unknown key is skipped with all that is nested
        // in it, and "Name" isn't taken for name, since case counts.
        _json.ReadInto(
            """{"hero":{"power":3.5,"level":2e1},"past":[null],"marks":null,"unknown":[{"a":1}],"Name":"other case"}""",
            save
        );
        // The hero that was there is filled in place, so references to it held elsewhere stay
        // valid.
        Assert.Same(hero, save.hero);
        Assert.Equal(("kept", 20, 3.5f, 1), (save.name, hero.level, hero.power, save.past.Count));
        Assert.Equal(1, save.past[0].level);
        Assert.Null(save.rival);
        Assert.Null(_json.Read<Save>("null"));
    }

    /// <summary>
    /// In order: nothing at all, an object that is cut off, something after its end, a list instead
    /// of an object, a number for a string, a level beyond int's 2147483647, and half of a
    /// surrogate pair.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("{\"id\":1")]
    [InlineData("{\"id\":1} x")]
    [InlineData("[1]")]
    [InlineData("{\"name\":5}")]
    [InlineData("{\"hero\":{\"level\":3000000000}}")]
    [InlineData("{\"name\":\"\\ud83d\"}")]
    public void Malformed_texts_are_refused_with_their_place(string text) =>
        Assert.Contains(
            "Save can't be read at byte",
            Assert.Throws<WireJsonException>(() => _json.Read<Save>(text)).Message
        );

    /// <summary>
    /// The message names the type that holds the field, here Hero, and not the Save from which
    /// reading began.
    /// </summary>
    [Fact]
    public void A_wrong_value_names_its_field() =>
        Assert.Contains(
            "Hero.level: expected a number, found String",
            Assert.Throws<WireJsonException>(() => _json.Read<Save>("""{"hero":{"level":"x"}}""")).Message
        );

    /// <summary>
    /// Enums are written as numbers, so Archer, the third, is the 2 in the expected texts.
    /// </summary>
    enum Kind
    {
        Warrior,
        Mage,
        Archer,
    }

    /// <summary>
    /// Its fields are written before those of Save, which is why id and name lead the text.
    /// </summary>
    class Stored
    {
        public long id;
        public string? name;

        [NonSerialized]
        public object? owner;
        public const int Version = 3;
        public string Shown => name + id;
    }

    sealed class Save : Stored
    {
        public Hero hero = new();
        public Hero? rival;
        public List<Hero> past = null; // As an older save leaves it.
        public ulong[] marks = null;
        public Save? next;
    }

    sealed class Hero
    {
        /// <summary>
        /// This is the level that a Hero gets when its JSON gives none or is null.
        /// </summary>
        public int level = 1;
        public float power;
        public Kind kind = Kind.Archer;
        public Place place;
    }

    struct Place
    {
        public float x,
            y;
    }

    sealed class Shop
    {
        public string? note = null;
        public Dictionary<string, Hero> shelves = [];
    }
}
