/*
 * Checks how a Figure plays the clips of the baked warrior: which words it raises, how its parts
 * move when the clip changes, how it is mirrored, and that drawing it leaves no garbage. Other
 * tests check the bounds of a Sprite and which drawings and clips are refused. The constructor's
 * listener notes each word in _raised, Step plays the game on by some seconds, and Drawn gives the
 * sprites of the present pose. The expected words are those of the baked clips and change with
 * them.
 */
using Engine;
using Xunit;

public sealed class FigureTests : IDisposable
{
    static readonly View _view = new(default, 128);

    readonly Game _game = new(log: new TestLog());
    readonly Figure _warrior;
    readonly List<string> _raised = [];

    public FigureTests(BakedArt baked)
    {
        _warrior = new SceneObject("warrior").Add(new Figure { picture = baked.Book["heroes/warrior"] });
        _warrior.Raised += said => _raised.Add(said.Raise);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_clip_raises_each_word_once_and_a_loop_in_every_round()
    {
        Assert.True(_warrior.Play("die"));
        Step(2);
        Assert.Equal(["fall", "gone"], _raised);
        Assert.True(_warrior.IsOver);

        _raised.Clear();
        _warrior.Play("walk");
        Clip walk = _warrior.Pose.Clip;
        Step(walk.Length * 3);
        Assert.Equal([.. Words(walk), .. Words(walk), .. Words(walk)], _raised);
        Assert.NotEmpty(_raised);
        Assert.False(_warrior.Play("fly"));
    }

    [Fact]
    public void A_word_may_start_another_clip()
    {
        _warrior.Raised += said =>
        {
            if (said.Raise == "hit")
                _warrior.Play("idle");
        };
        _warrior.Play("attack");
        Step(1);
        // The whole attack would also raise "calm" and "free"; they are missing because the clip
        // was changed from within its own word.
        Assert.Equal(["warn", "swing", "hit"], _raised);
        Assert.Equal("idle", _warrior.Pose.Clip?.Name);
    }

    [Fact]
    public void A_word_may_start_its_own_clip_anew()
    {
        _warrior.Raised += _ =>
        {
            // The listener of the constructor has already noted the word. At the first hit the
            // list holds exactly three, at the second six, so the attack starts anew only once and
            // not for ever.
            if (_raised is [_, _, "hit"])
                _warrior.Play("attack");
        };
        _warrior.Play("attack");
        Step(1);
        // The first blow was never calm: that word has the same moment as its hit.
        Assert.Equal(["warn", "swing", "hit", "warn", "swing", "hit", "calm", "free"], _raised);
    }

    [Fact]
    public void A_word_that_fails_swallows_none_of_the_others()
    {
        // Fails at each word, after the constructor's listener has noted it. Five words must
        // therefore leave five errors in the log, and the clip must go on.
        _warrior.Raised += said => throw new InvalidOperationException(said.Raise);
        _warrior.Play("attack");
        Step(1);
        Assert.Equal(["warn", "swing", "hit", "calm", "free"], _raised);
        Assert.Equal(_raised.Count, ((TestLog)_game.LogTarget).Errors.Count);
    }

    [Fact]
    public void No_part_jumps_when_the_clip_changes()
    {
        _warrior.Play("attack");
        Step(0.2f);
        SpriteRecord[] before = Drawn();
        // This clip is never seen, since the next one follows at once.
        _warrior.Play("die", from: 0.6f);
        _warrior.Play("idle");
        _game.Step();
        SpriteRecord[] after = Drawn();
        // Zip pairs the sprites by their place in the list, so both poses must list their parts in
        // the same order. Across and down together, none may move more than 14 in the one step
        // since the change.
        Assert.All(before.Zip(after), pair =>
            Assert.InRange(MathF.Abs(pair.First.X - pair.Second.X) + MathF.Abs(pair.First.Y - pair.Second.Y), 0, 14)
        );
        Step(0.1f);
        // A tenth of a second later some part must be more than 30 away, or a figure that merely
        // stood still would pass.
        Assert.Contains(before.Zip(Drawn()), pair =>
            MathF.Abs(pair.First.X - pair.Second.X) + MathF.Abs(pair.First.Y - pair.Second.Y) > 30
        );
    }

    [Fact]
    public void Drawing_allocates_nothing()
    {
        var list = new SpriteList();
        _warrior.outlineWidth = 6;
        // Once before the measuring, so that what is allocated only the first time, such as the
        // room in the list, doesn't count.
        DrawWalk();
        Assert.Equal(0, Garbage.Of(DrawWalk));

        void DrawWalk()
        {
            _warrior.Play("walk");
            for (float time = 0; time < _warrior.Pose.Clip.Length; time += 0.01f)
            {
                // The time is set by hand instead of by steps, so that the rest of the game is not
                // measured with the drawing.
                _warrior.Pose = _warrior.Pose with { Time = time, Arrived = time };
                list.Clear();
                _warrior.Draw(list, View.Screen);
            }
        }
    }

    [Fact]
    public void The_sword_is_on_the_other_side_of_a_mirrored_figure()
    {
        _warrior.Object.Position = new(3, 2);
        SpriteRecord[] left = Drawn();
        _warrior.mirror = true;
        SpriteRecord[] right = Drawn();
        // The figure's own place in the coordinates of the list: a part that lay 40 to its left
        // must lie 40 to its right once mirrored.
        float middle = _view.ToList(_warrior.Object.Position).X;
        Assert.All(left.Zip(right), part => Assert.Equal(middle - part.First.X, part.Second.X - middle, 0.01f));
        // Or there would be nothing to turn.
        Assert.Contains(left, part => middle - part.X > 30);
    }

    /// <summary>It would be seen all the time, in front of the others.</summary>
    [Fact]
    public void A_face_that_no_clip_can_show_is_refused() =>
        Assert.Throws<FormatException>(() => new FigureDrawing("legs", null, [new("face-angyr", -1, 0, 0)], []));

    [Fact]
    public void A_picture_covers_the_world_as_it_is_drawn_there()
    {
        // 128 pixels are one unit, and y points down in the picture but up in the world. From x =
        // 3 it reaches 1 to the left and 3 to the right, from y = 2 it reaches 2 up and 1 down:
        // corner (2, 1), size (4, 3). Mirrored, it reaches 3 to the left, so the corner moves to x
        // = 0.
        var flag = new Picture("flag", new(-128, -256, 512, 384), null, null, null);
        Sprite flying = new SceneObject("flag") { Position = new(3, 2) }.Add(new Sprite { picture = flag });
        Assert.Equal(new Area(new(2, 1), new(4, 3)), flying.Bounds);
        flying.mirror = true;
        Assert.Equal(new Area(new(0, 1), new(4, 3)), flying.Bounds);
    }

    [Theory]
    [InlineData("""{ "length": 0.5, "events": [{ "at": 0.6, "raise": "free" }], "parts": {} }""", "\"free\" at 0.6 s")]
    [InlineData("""{ "length": 1, "parts": { "head": { "flash": [[0, 1]] } } }""", "not \"head\"")]
    public void What_nobody_would_hear_or_see_of_a_clip_is_refused(string clip, string problem)
    {
        // With two dollar signs single braces stay JSON, and only the clip in double ones is
        // filled in.
        string build = $$"""{ "build": "bat", "parts": [], "clips": { "bite": {{clip}} } }""";
        Assert.Contains(problem, Assert.Throws<FormatException>(() => new FigureBuild(build)).Message);
    }

    static IEnumerable<string> Words(Clip clip) => clip.Events.ToArray().Select(static word => word.Raise);

    SpriteRecord[] Drawn()
    {
        var list = new SpriteList();
        _warrior.Draw(list, _view);
        return list.Sprites.ToArray();
    }

    void Step(float seconds)
    {
        // A part of a step counts as a whole one: 0.01 s are 1.2 steps at 120 a second, so two are
        // played.
        for (int i = 0; i < seconds * Clock.StepsPerSecond; i++)
            _game.Step();
    }
}
