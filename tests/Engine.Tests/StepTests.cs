using System.Collections;
using System.Numerics;
using Engine;
using Xunit;

public sealed class StepTests : IDisposable
{
    readonly Game _game = new(log: new TestLog());
    readonly List<string> _calls = [];

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_step_has_one_order()
    {
        var thing = new SceneObject("thing");
        // The last ones first: nothing may depend on who came earlier.
        thing.Add(new Follower(_calls));
        thing.Add(new Mover(_calls));
        _game.Routines.Run(Co_Every(Wait.EndOfStep, "end of step"));
        _game.Routines.Run(Co_Every(null, "routine"));
        _game.Tweens.Run(null, 1, _ => _calls.Add("tween"));
        thing.Add<BoxShape>().ContactBegan += _ => _calls.Add("contact");
        var other = new SceneObject("other") { LocalPosition = new(9, 0) };
        other.Add<BoxShape>();
        Work().Watch("work");
        _game.StepBegins += () =>
        {
            _calls.Add("input");
            other.LocalPosition = Vector2.Zero;
        };
        _game.Step();
        Assert.Equal(["input", "task", "contact", "update", "tween", "routine", "late update", "end of step"], _calls);

        _calls.Clear();
        _game.Clock.Pause(this);
        other.IsOn = false;
        other.IsOn = true;
        Work().Watch("work");
        _game.Step();
        Assert.Equal(["input", "task", "update", "tween", "routine", "late update", "end of step"], _calls);

        async Task Work()
        {
            await Task.Yield();
            _calls.Add("task");
        }

        IEnumerator Co_Every(Wait? wait, string name)
        {
            while (true)
            {
                yield return wait;
                _calls.Add(name);
            }
        }
    }

    [Fact]
    public void A_game_that_has_ended_on_another_thread_is_found_nowhere_any_more()
    {
        Game? found = _game;
        InThread(() =>
        {
            var game = new Game(log: new TestLog());
            InThread(game.Dispose);
            found = Game.Running;
        });
        Assert.Null(found);

        static void InThread(Action work)
        {
            var thread = new Thread(() => work());
            thread.Start();
            thread.Join();
        }
    }

    [Fact]
    public void After_a_hitch_at_most_twelve_steps_are_made_up_for()
    {
        var pacer = new Pacer();
        // Those of the first scene, and one more.
        Assert.Equal(7, Steps(5) + Steps(5.01));
        Assert.Equal(12, Steps(9));
        Assert.InRange(pacer.StepEnd, 9 - 1e-6, 9 + 1e-6);
        int played = 0;
        for (int picture = 1; picture <= 144; picture++)
            played += Steps(9 + picture / 144.0);
        Assert.InRange(played, 119, 120);

        int Steps(double now)
        {
            int steps = 0;
            while (pacer.Next(now))
                steps++;
            return steps;
        }
    }

    [Fact]
    public void Slow_motions_multiply_a_pause_wins_and_ends_stay_where_they_are()
    {
        Clock clock = _game.Clock;
        object story = new(),
            blow = new();
        double end = clock.Time + 0.25;
        clock.Slow(story, 0.5f);
        clock.Slow(blow, 0.9f);
        clock.Slow(blow, 0.5f);
        Assert.Equal(0.25f, clock.Scale);
        _game.Step(60);
        clock.Pause(story);
        Assert.Equal(0, clock.Scale);
        _game.Step(60);
        clock.Release(story);
        clock.Release(story);
        Assert.Equal((0.5f, 0.125), (clock.Scale, clock.Time));
        _game.Step(29);
        Assert.False(clock.IsOver(end));
        _game.Step();
        Assert.True(clock.IsOver(end));
        Assert.Equal(1.25, clock.RealTime);
    }

    sealed class Mover(List<string> calls) : Component
    {
        protected override void Update() => calls.Add("update");
    }

    sealed class Follower(List<string> calls) : Component
    {
        protected override void LateUpdate() => calls.Add("late update");
    }
}
