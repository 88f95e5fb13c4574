using Engine;
using Xunit;

public sealed class FigureTests : IDisposable
{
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
        Step(_warrior.Pose.Clip.Length * 3);
        Assert.Equal(6, _raised.Count);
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
        Assert.Equal(["warn", "swing", "hit"], _raised);
        Assert.Equal("idle", _warrior.Pose.Clip?.Name);
    }

    [Fact]
    public void A_word_may_start_its_own_clip_anew()
    {
        _warrior.Raised += _ =>
        {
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
        _warrior.Raised += said => throw new InvalidOperationException(said.Raise);
        _warrior.Play("attack");
        Step(1);
        Assert.Equal(["warn", "swing", "hit", "calm", "free"], _raised);
        Assert.Equal(5, ((TestLog)_game.LogTarget).Errors.Count);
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
        Assert.All(before.Zip(after), pair =>
            Assert.InRange(MathF.Abs(pair.First.X - pair.Second.X) + MathF.Abs(pair.First.Y - pair.Second.Y), 0, 14)
        );
        Step(0.1f);
        Assert.Contains(before.Zip(Drawn()), pair =>
            MathF.Abs(pair.First.X - pair.Second.X) + MathF.Abs(pair.First.Y - pair.Second.Y) > 30
        );
    }

    [Fact]
    public void Drawing_allocates_nothing()
    {
        var list = new SpriteList();
        _warrior.outlineWidth = 6;
        DrawWalk();
        Assert.Equal(0, Garbage.Of(DrawWalk));

        void DrawWalk()
        {
            _warrior.Play("walk");
            for (float time = 0; time < _warrior.Pose.Clip.Length; time += 0.01f)
            {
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
        Area left = _warrior.Bounds;
        _warrior.mirror = true;
        Area right = _warrior.Bounds;
        Assert.Equal(new(3 - 96 / 128f, 2 - 20 / 128f), left.Least);
        Assert.Equal(3 - left.Least.X, right.Most.X - 3, 0.001f);
        Assert.Equal(204 / 128f, left.Size.Y, 0.001f);
    }

    SpriteRecord[] Drawn()
    {
        var list = new SpriteList();
        _warrior.Draw(list, new View(default, 128));
        return list.Sprites.ToArray();
    }

    void Step(float seconds)
    {
        for (int i = 0; i < seconds * Clock.StepsPerSecond; i++)
            _game.Step();
    }
}
