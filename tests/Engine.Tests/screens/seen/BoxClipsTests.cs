/*
 * Plays clips from a small JSON text on one box and checks how it looks and which events are
 * raised. The constructor puts the text into a picture book as the build "show", hangs the box's
 * object below the one with BoxClips and notes each raised word in _said. Tests start a clip, let
 * time pass with Run and compare Seen or _said.
 */
using Engine;
using Xunit;

public sealed class BoxClipsTests : IDisposable
{
    /// <summary>
    /// Each key holds a time in seconds and a value; the name under "parts" is that of the object
    /// it moves.
    /// </summary>
    const string Clips = """
        { "build": "show", "parts": [], "clips": {
          "come": { "length": 1,
            "events": [{ "at": 0, "raise": "begins" }, { "at": 0.5, "raise": "lands" }, { "at": 1, "raise": "ends" }],
            "parts": { "thing": {
              "y": [[0, 100], [0.5, 0, "in"]], "scale": [[0, 0.5], [0.5, 1]], "alpha": [[0, 0], [0.5, 1]] } } },
          "turn": { "length": 0.2, "loop": true,
            "events": [{ "at": 0.1, "raise": "round" }],
            "parts": { "thing": { "turn": [[0, 90]] } } } } }
        """;

    readonly Game _game = new();
    readonly SceneObject _thing;
    readonly BoxClips _clips;
    readonly List<string> _said = [];

    public BoxClipsTests()
    {
        using var empty = new MemoryStream();
        PictureBook.Write(empty, []);
        using var index = new MemoryStream(empty.ToArray());
        _game.Add(PictureBook.Read(index, new Dictionary<string, FigureBuild> { ["show"] = new(Clips) }));
        var screen = new SceneObject("screen");
        // Starts at scale 2, so that a clip's scale shows up as a factor: key 0.5 gives 1, key 1
        // gives 2.
        _thing = new SceneObject("thing", screen) { LocalScale = new(2) };
        _thing.Add(new Box());
        _clips = screen.Add(new BoxClips { build = "show" });
        _clips.Raised += said => _said.Add(said.Raise);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Things_move_from_where_they_are_and_each_word_is_said_once()
    {
        _clips.Play("come");
        // No step has run yet: Play itself must set the first frame.
        Assert.Equal((100, 1, 0), Seen);
        Run(0.6f);
        Assert.Equal((0, 2, 1), Seen);
        Run(1);
        Assert.Equal(["begins", "lands", "ends"], _said);
    }

    /// <summary>
    /// An event exactly at the start still counts: from 1, "ends" is raised, while the two before
    /// it are not.
    /// </summary>
    [Theory]
    [InlineData(0.7f)]
    [InlineData(1)]
    public void What_was_jumped_over_stays_unsaid(float from)
    {
        _clips.Play("come", from);
        Assert.Equal((0, 2, 1), Seen);
        Run(1);
        Assert.Equal(["ends"], _said);
    }

    [Fact]
    public void A_clip_that_is_shown_at_its_end_says_nothing()
    {
        _clips.PlayEnd("come");
        Assert.Equal((0, 2, 1), Seen);
        Run(1);
        Assert.Empty(_said);
    }

    [Fact]
    public void A_loop_says_its_words_in_each_round()
    {
        _clips.Play("turn");
        // The word falls at 0.1, 0.3 and 0.5 seconds; the next would come at 0.7. The clip's 90
        // arrives as a LocalAngle of -90.
        Run(0.65f);
        Assert.Equal((3, -90), (_said.Count, _thing.LocalAngle));
    }

    [Theory]
    [InlineData(-1000, 50)]
    [InlineData(0, 100)]
    public void To_its_place_in_a_wide_window_a_thing_has_another_way(float left, float from)
    {
        _game.Screens.Window = new(new(left, 0), new(1080 - 2 * left, 1920));
        // In the wide window way scales the path on each axis, 100 * 0.5 = 50; at the usual width
        // it changes nothing.
        _thing.Add(new WhenWide { at = Spot.Center, way = new(1, 0.5f) });
        _clips.Play("come");
        Assert.Equal(from, _thing.Get<Box>().Shift.Y);
    }

    (float Height, float Scale, float Alpha) Seen =>
        (_thing.Get<Box>().Shift.Y, _thing.LocalScale.X, _thing.Get<Group>()?.alpha ?? 1);

    void Run(float seconds)
    {
        // Rounds to whole steps, so that a float just below its decimal value doesn't lose one.
        for (int steps = (int)MathF.Round(seconds * Clock.StepsPerSecond); steps > 0; steps--)
            _game.Step();
    }
}
