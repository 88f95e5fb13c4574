/*
 * Reads templates written in XML through a temporary content folder, copies them into a game and
 * checks what the copies hold, or which mistakes the reader lists. The usual path is With to plant
 * files, a reader with a TemplateFormat, Get for the template, then Copy for an object that is
 * ready, or Make for one that isn't created yet. The components and records at the end are what
 * tags and files name, so their field names and defaults are part of the expected results.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class TemplateTests : IDisposable
{
    readonly PlantedContent _folder = new();
    readonly Picture _pot = new("props/pot", default, null, null, null);
    readonly TestLog _log = new();
    readonly Game _game;

    public TemplateTests() => _game = new Game(log: _log);

    /// <summary>
    /// Closes the game before looking at the log, so errors from closing count too. The check comes
    /// last because a failed one throws and would leave the game and the folder behind.
    /// </summary>
    public void Dispose()
    {
        _game.Dispose();
        _folder.Dispose();
        Assert.Empty(_log.Errors);
    }

    [Fact]
    public void A_copy_has_its_own_parts_ready_before_it_is_created()
    {
        // The file gives no lamp or lamps: those fields take the parts of the same name, "Lamp"
        // and what lies below "lamps". The field other names its part in the attribute, even one
        // with a space and brackets.
        Content content = _folder
            .With("blasts/big.json", """{ "damage": 5 }""")
            .With("traps/smoke.xml", """<Object name="Smoke"/>""")
            .With(
                "traps/mine.xml",
                """
                <!-- Lies in wait. -->
                <Object name="Mine" scale="2">
                  <Mine blast="big" burst="smoke" seconds="1.5" other="Btn (X)" steps="1, 2"/>
                  <Object name="Lamp" position="0 1"><Lamp tint="#ff0000" isOn="false"/></Object>
                  <Object name="lamps"><Object name="Btn (X)"><Lamp/></Object><Object name="b"><Lamp/></Object></Object>
                </Object>
                """
            )
            .Read(new TemplateFormat());
        Assert.Empty(content.Mistakes);
        Template template = content.Get<Template>("mine");

        Mine one = template.Copy(localPosition: new(3, 4)).Get<Mine>(),
            two = template.Copy().Get<Mine>();

        // One number for scale counts for both axes. The damage of 5 proves that the blast and the
        // lamp were filled in before Created ran; a dead lamp would have made it 105.
        Assert.Equal(
            ("Mine", new Vector2(3, 4), new Vector2(2), 1.5f, 5),
            (one.Name, one.Object.LocalPosition, one.Object.LocalScale, one.seconds, one.DamageWhenCreated)
        );
        Assert.Equal(
            (one.Object.Find("Lamp"), one.Object.Find("lamps/Btn (X)"), new Color(1, 0, 0), false),
            (one.lamp.Object, one.other.Object, one.lamp.tint, one.lamp.IsOn)
        );
        Assert.Equal(["Btn (X)", "b"], one.lamps.Select(lamp => lamp.Name));
        // Components and arrays belong to one copy, while records and templates are shared.
        Assert.NotSame(one.lamp, two.lamp);
        Assert.Same(one.blast, two.blast);
        Assert.Same(content.Get<Template>("smoke"), one.burst);
        one.steps[0] = 7;
        Assert.Equal(1, two.steps[0]);
        Assert.Equal(1.5f, template.Get<Mine>().seconds);
    }

    [Fact]
    public void A_template_inside_another_is_copied_with_its_references()
    {
        // Both spellings of the tag lead to gold-mine.xml. An attribute goes to the component of
        // that template which has the field: seconds to the Mine and at to the Box.
        Content content = _folder
            .With("blasts/big.json", """{ "damage": 5 }""")
            .With(
                "a/pair.xml",
                """<Box name="Pair"><GoldMine name="Left" seconds="3" at="left 10 0"/>"""
                    + """<gold-mine name="Right"><Lamp/></gold-mine></Box>"""
            )
            .With(
                "b/gold-mine.xml",
                """<Box name="Gold" size="5 6"><Mine blast="big"/><Object name="lamp"><Lamp/></Object></Box>"""
            )
            .Read(new TemplateFormat());
        Assert.Empty(content.Mistakes);

        SceneObject pair = content.Get<Template>("pair").Copy();
        Mine left = pair.Find("Left").Get<Mine>(),
            right = pair.Find("Right").Get<Mine>();
        // Right sets no seconds and gets 1, the default of the class.
        Assert.Equal((3, 1), (left.seconds, right.seconds));
        // A lamp that still pointed into the template or into the other copy would have another
        // parent. The Lamp that Right adds to its root isn't taken for the lamp of the Mine
        // either.
        Assert.Equal((left.Object, right.Object), (left.lamp.Object.Parent, right.lamp.Object.Parent));
        Assert.Equal(
            (new Vector2(5, 6), Spot.Parse("left 10 0", null)),
            (left.Object.Get<Box>().size, left.Object.Get<Box>().at)
        );
        Assert.NotNull(right.Object.Get<Lamp>());
    }

    [Fact]
    public void A_template_in_a_folder_of_records_can_hold_its_own()
    {
        Content content = PlantCave().Read();
        Assert.Empty(content.Mistakes);
        // This record is written inside cave.xml and named after that file; the hall comes from
        // JSON.
        Place cave = content.Get<Place>("cave");
        Template template = content.Get<Template>("cave");
        Assert.Equal(["cave", "hall"], content.All<Place>().Select(place => place.Name));
        // The entry tag sets a title alone. The level of 3 is that of the Den around it, and
        // prefab is the template in which the record stands.
        Assert.Equal(
            (3, "Cave", template, cave),
            (cave.level, cave.title, cave.prefab, template.Copy().Get<Den>().entry)
        );
    }

    [Fact]
    public void A_record_inside_a_template_changes_with_its_saved_file()
    {
        ContentReader reader = PlantCave();
        Content content = reader.Read();
        Place cave = content.Get<Place>("cave");
        _folder.With("places/cave.xml", """<Object><Den level="4"><entry title="Deep cave"/></Den></Object>""");
        Assert.Empty(reader.ReadAgain("places/cave.xml").Mistakes);
        Assert.Equal(
            (4, "Deep cave", cave),
            (cave.level, cave.title, content.Get<Template>("cave").Copy().Get<Den>().entry)
        );
    }

    [Fact]
    public void A_saved_template_with_a_wrong_record_is_refused()
    {
        ContentReader reader = PlantCave();
        Content content = reader.Read();
        // The Den sets no level to hand on, so the entry lacks both. Prefab isn't missed, as the
        // template itself fills it.
        _folder.With("places/pit.xml", """<Object><Den><entry/></Den></Object>""");
        Assert.Equal(
            ["Place needs level (a whole number)", "Place needs title (a text)"],
            reader.ReadAgain("places/pit.xml").Mistakes.Select(mistake => mistake.Text)
        );
        // A refused file leaves no half-filled record behind.
        Assert.Null(content.Find<Place>("pit"));

        _folder.With("places/cave.xml", """<Object><Den level="5"><entry kind="Hole" title="Hole"/></Den></Object>""");
        Assert.Equal("there is no class \"Hole\"", Assert.Single(reader.ReadAgain("places/cave.xml").Mistakes).Text);
    }

    [Fact]
    public void An_attribute_fills_the_one_field_that_its_template_or_its_path_says()
    {
        // In the lantern, Takes sends a plain tint to the Lamp of glass, although the root has a
        // Lamp of its own. That one is reached as Lamp.tint, and parts further down by their path,
        // as in glass.rim.tint.
        Content content = _folder
            .With(
                "lantern.xml",
                """
                <Object>
                  <Takes tint="glass.Lamp.tint"/>
                  <Lamp/>
                  <Object name="glass"><Lamp/><Object name="rim"><Lamp/></Object></Object>
                </Object>
                """
            )
            .With(
                "street.xml",
                """<Object><Lantern name="one" tint="#ff0000" Lamp.tint="#00ff00" """
                    + """glass.rim.tint="#0000ff" glass.rim.isOn="false"/></Object>"""
            )
            .With("square.xml", """<Street one.tint="#000000"/>""")
            .Read(new TemplateFormat());
        Assert.Empty(content.Mistakes);

        SceneObject one = content.Get<Template>("street").Copy().Find("one"),
            rim = one.Find("glass/rim");
        Assert.Equal(
            (new Color(0, 1, 0), new Color(1, 0, 0), new Color(0, 0, 1), false),
            (one.Get<Lamp>().tint, one.Find("glass").Get<Lamp>().tint, rim.Get<Lamp>().tint, rim.IsOn)
        );
        // The colour goes through two templates: the street finds its part "one", and the
        // lantern's Takes passes tint on to the glass.
        Assert.Equal(new Color(0, 0, 0), content.Get<Template>("square").Copy().Find("one/glass").Get<Lamp>().tint);
    }

    /// <summary>
    /// The first file is right by itself; the trouble starts where another uses it. Its root has a
    /// tint in both Lamp and Shade, and x has two parts called y, so b.xml must say which one it
    /// means. In f.xml the field lies on a part further down, which has to be named.
    /// </summary>
    [Fact]
    public void Whatever_could_mean_two_things_is_a_mistake()
    {
        FindIn(
            (
                "a.xml",
                """<Object><Lamp/><Shade/><Object name="x"><Lamp/><Object name="y"/>"""
                    + """<Object name="y"/></Object></Object>""",
                []
            ),
            (
                "b.xml",
                "<Object>\n<A tint=\"#ff0000\"/>\n<A x.y.isOn=\"false\"/>\n<A z.isOn=\"false\"/>\n</Object>",
                [
                    "2: <A> has several fields \"tint\": write Lamp.tint or Shade.tint",
                    "3: <A> has several parts \"y\"",
                    "4: <A> has no part \"z\"",
                ]
            ),
            (
                "c.xml",
                """<Object><Takes tint="lamp.colour"/><Object name="lamp"><Lamp/></Object></Object>""",
                [
                    "1: tint: this template has no field \"colour\"; it has name, isOn, position, scale, angle, "
                        + "usesRealTime, tint",
                ]
            ),
            ("e.xml", """<Object><Object name="lamp"><Lamp/></Object></Object>""", []),
            (
                "f.xml",
                """<E tint="#ff0000"/>""",
                ["1: <E> has no field \"tint\": write lamp.tint, or in its file <Takes tint=\"lamp.tint\"/>"]
            ),
            ("den.xml", """<Object><Den/></Object>""", []),
            (
                "hill.xml",
                """<Object><Den/><Twin/></Object>""",
                [
                    "1: <Den> is both a class and a template; write <den> for the template, or give one of them "
                        + "another name",
                    "1: there are several classes Twin: TemplateTests+North+Twin and TemplateTests+South+Twin, and no "
                        + "template \"twin\"",
                ]
            )
        );
    }

    [Fact]
    public void A_used_copy_gets_back_what_its_file_sets()
    {
        TemplateCopy copy = _folder
            .With("blasts/big.json", """{ "damage": 5 }""")
            .With(
                "mine.xml",
                """<Object><Mine blast="big" seconds="2"/><Object name="lamp" position="1 1">"""
                    + """<Lamp/></Object></Object>"""
            )
            .Read(new TemplateFormat())
            .Get<Template>("mine")
            .Make();
        Mine mine = copy.Object.Get<Mine>();
        // Make hands out the copy before Created has run, or this would be 5.
        Assert.Equal(0, mine.DamageWhenCreated);
        copy.Object.LocalPosition = new(9, 9);
        mine.seconds = 0;
        mine.lamp.Object.LocalPosition = new(5, 5);
        mine.lamp.Object.IsOn = false;
        copy.Restore();
        // The file sets seconds and the lamp's position, and both come back. The lamp is on again
        // as well, but the root stays where it was moved to.
        Assert.Equal(
            (2, new Vector2(1, 1), true, new Vector2(9, 9)),
            (mine.seconds, mine.lamp.Object.LocalPosition, mine.lamp.Object.IsOn, copy.Object.LocalPosition)
        );
    }

    [Fact]
    public void Mistakes_in_templates_are_listed_with_the_others()
    {
        Content content = FindIn(
            (
                "a.xml",
                "<Object>\n  <Mine blast=\"huge\"/>\n</Object>",
                [
                    "2: blast: there is no Blast \"huge\"",
                    "2: Mine needs a part \"lamp\" with Lamp below it, or lamp=\"name of another\"",
                ]
            ),
            (
                "b.xml",
                "<Object>\n  <Lamp\n    tint=\"red\" colour=\"red\"/>\n  <Lump/>\n</Object>",
                [
                    "3: tint: \"red\" is no colour such as #ffc63d.",
                    "3: Lamp has no field \"colour\"; it has tint",
                    "4: there is no class \"Lump\", and no template \"lump\"",
                ]
            ),
            ("c.xml", "<Object>\n  <C/>\n</Object>", ["2: <C> stands inside itself"]),
            ("d.xml", "<Object>\n  <Lamp>\n</Object>", ["3: expected </Lamp> for the tag in line 2, found </Object>"]),
            (
                "e.xml",
                "<Object speed=\"1\">\n  <D fill=\"0\"/>\n</Object>",
                ["1: <Object> has no field \"speed\"; it has name, isOn, position, scale, angle, usesRealTime"]
            ),
            (
                "f.xml",
                "<Object>\n  <Sprite picture=\"props/pot\"/>\n  <Sprite picture=\"props/pit\"/>\n</Object>",
                ["3: picture: there is no Picture \"props/pit\""]
            )
        );
        Assert.Same(_pot, content.Get<Template>("f").Get<Sprite>().picture);
    }

    /// <summary>
    /// The file entry.xml is a trap: its name is also that of the field entry in Den. If the tag in
    /// cave.xml were read as that template, the cave would contain itself.
    /// </summary>
    [Fact]
    public void Prepared_ahead_a_template_waits_for_nothing_and_takes_no_record_in_a_component_for_another()
    {
        var asked = new List<string>();
        Content content = _folder
            .With(
                "places/cave.xml",
                """<Object><Den level="3"><entry title="Cave"/></Den><Sprite picture="props/pot"/></Object>"""
            )
            .With("entry.xml", """<Object><Cave/></Object>""")
            .Reader(new TemplateFormat(whenNeeded: Task.FromResult(true)))
            .Names(name =>
            {
                asked.Add(name);
                return new Picture(name, default, null, null, null);
            })
            .Read();
        // With a whenNeeded task, even a finished one, reading alone looks up no picture.
        Assert.Empty(asked);
        content.Get<Template>("entry").Prepare();
        // The picture is looked up now, and not when the template is first used.
        Assert.Equal(["props/pot"], asked);
        Assert.Equal("Cave", content.Get<Template>("entry").Copy().Find("cave").Get<Den>().entry.title);
    }

    /// <summary>
    /// In good.xml the Careful component stands before the part it asks for, so the check has to
    /// see the finished template. In late.xml the tag itself adds the part that bad.xml lacks, so
    /// the one mistake belongs to bad.xml.
    /// </summary>
    [Fact]
    public void A_component_can_ask_for_what_else_its_template_needs()
    {
        Content content = _folder
            .With("a/good.xml", """<Object><Careful/><Object name="Sprite"/></Object>""")
            .With("a/bad.xml", """<Object><Object name="Spite"/><Careful/></Object>""")
            .With("a/late.xml", """<Bad><Object name="Sprite"/></Bad>""")
            .Read(new TemplateFormat());
        Assert.Equal(["a/bad.xml:1: no Sprite"], content.Mistakes.Select(mistake => mistake.ToString()));
    }

    /// <summary>Two places: one lies inside a template, the other in a file of its own.</summary>
    ContentReader PlantCave() =>
        _folder
            .With("places/cave.xml", """<Object><Den level="3"><entry title="Cave"/></Den></Object>""")
            .With("places/hall.json", """{ "level": 1, "title": "Hall", "prefab": "cave" }""")
            .Reader(new TemplateFormat());

    /// <summary>Reads these files, in which there must be exactly the mistakes beside them.</summary>
    Content FindIn(params (string Name, string Text, string[] Mistakes)[] files)
    {
        foreach ((string name, string text, _) in files)
            _folder.With(name, text);
        // Any name but that of _pot finds nothing, which the reader tells as a mistake.
        Content content = _folder.Reader(new TemplateFormat()).Names(name => name == _pot.Name ? _pot : null).Read();
        // Order counts: the files with mistakes have to be passed in the order in which the reader
        // lists them. A file with an empty list must give none.
        Assert.Equal(
            files.SelectMany(file => file.Mistakes.Select(mistake => $"{file.Name}:{mistake}")),
            content.Mistakes.Select(mistake => mistake.ToString())
        );
        return content;
    }

    public sealed class Careful : Component, IChecksTemplate
    {
        public void Check(Template template, ContentCheck check)
        {
            // An object of that name is enough, as in good.xml; it needs no Sprite component.
            if (!template.Has("Sprite"))
                check.Mistake("no Sprite");
        }
    }

    [Folder("blasts")]
    public sealed class Blast : ContentRecord
    {
        public required int damage;
    }

    public sealed class Lamp : Component
    {
        public Color tint = Color.White;
    }

    public sealed class Shade : Component
    {
        public Color tint;
    }

    /// <summary>
    /// North and South hold classes of one simple name, so the tag Twin alone can't tell which is
    /// meant.
    /// </summary>
    static class North
    {
        public sealed class Twin : Component;
    }

    static class South
    {
        public sealed class Twin : Component;
    }

    [Folder("places")]
    public sealed class Place : ContentRecord
    {
        public required int level;
        public required string title;
        public required Template prefab;
    }

    public sealed class Den : Component
    {
        public int level;
        public Place? entry;
    }

    public sealed class Mine : Component
    {
        public required Blast blast;
        /// <summary>
        /// Without an attribute it is looked for in a part "lamp" below; if there is none, the
        /// template has a mistake.
        /// </summary>
        public required Lamp lamp;
        public Template? burst;
        public Lamp? other;
        public Lamp[] lamps = [];
        public int[] steps = [];
        public float seconds = 1;

        public int DamageWhenCreated { get; private set; }

        /// <summary>
        /// Reads both required fields, so it would throw if they were still null at this moment.
        /// </summary>
        protected override void Created() => DamageWhenCreated = blast.damage + (lamp.IsAlive ? 0 : 100);
    }
}
