/*
 * Checks that content saved while the game runs is taken over: the scene is built anew from the
 * changed template and an open popup is open again afterwards. ChangedContent gets the names of
 * the saved files and reads them through the same reader that loaded the folder.
 */
using Engine;
using Xunit;

public sealed class ChangedContentTests : IDisposable
{
    readonly PlantedContent _folder = new(typeof(PopupUI).Assembly);

    public void Dispose() => _folder.Dispose();

    [Fact]
    public void A_saved_screen_is_built_anew_with_its_popup_open()
    {
        ContentReader reader = _folder
            .With("room.xml", """<Box fill="0"><Canvas/><Note/></Box>""")
            .With("note.xml", """<Box isOn="false" size="10 10"><PopupUI/></Box>""")
            .With("bat.xml", "<Object/>")
            .Reader(new TemplateFormat());
        Template room = reader.Read().Get<Template>("room");
        var log = new TestLog();
        using var game = new Game(log: log);
        var input = new Input();
        game.Add(input);
        game.Add(new PlayerInputAction(input));
        game.Scenes.Define("room", () => room.Make().Object);
        SleepingManagers.Add();
        new SceneObject("Managers").Add<UIManager>();
        game.Scenes.Load("room");
        Run(0.1f);
        Note().Open();
        Run(1);
        var changed = new ChangedContent(reader);

        _folder.With("note.xml", """<Box isOn="false" size="20 10"><PopupUI/></Box>""");
        changed.Read(["note.xml"]);
        Run(1);
        // The new width proves the rebuild, and IsOpen proves that the popup's state outlived it.
        Assert.Equal((20, true), (Note().Object.Get<Box>().size.X, Note().IsOpen));

        PopupUI open = Note();
        _folder.With("bat.xml", "<Object><Object name=\"Wing\"/></Object>");
        _folder.With("note.xml", "<Box size=");
        // One file is good, one is cut off and one doesn't exist. The scene must stay untouched,
        // with the same popup object, and only the broken file is logged.
        changed.Read(["bat.xml", "note.xml", "gone.xml"]);
        Run(1);
        Assert.Equal(open, Note());
        Assert.StartsWith("[content] note.xml:1", Assert.Single(log.Errors));

        // The popup is looked up each time because a rebuild replaces the object.
        PopupUI Note() => game.Scenes.Find<PopupUI>(alsoInactive: true);

        void Run(float seconds)
        {
            for (int step = 0; step < seconds * Clock.StepsPerSecond; step++)
                game.Step();
        }
    }
}
