/*
 * Checks what one step of the game does and in which order, how a Pacer turns passing time into
 * steps, and how a Clock combines slow motions and pauses. For the order, ListenToAll hangs a
 * listener on each part of a step, all of which write into the shared list of calls; the test
 * plays a single step and compares the list. Each test has a game of its own, which Dispose ends.
 */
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
        SceneObject other = ListenToAll();
        // Moves the other shape onto the first one as the step begins, so that the contact falls
        // into this very step.
        _game.StepBegins += () => other.LocalPosition = Vector2.Zero;
        _game.Step();
        Assert.Equal(["input", "task", "contact", "update", "tween", "routine", "late update", "end of step"], _calls);
    }

    [Fact]
    public void In_a_pause_all_goes_on_but_contacts()
    {
        SceneObject other = ListenToAll();
        _game.Clock.Pause(this);
        // The shapes do meet here, so it is the pause alone that keeps "contact" out of the list.
        other.LocalPosition = Vector2.Zero;
        _game.Step();
        Assert.Equal(["input", "task", "update", "tween", "routine", "late update", "end of step"], _calls);
    }

    [Fact]
    public void A_game_that_has_ended_on_another_thread_is_found_nowhere_any_more()
    {
        // Begins with a game, so that null can only come from the inner thread, which made a game,
        // had it disposed on another thread and then asked for the running one.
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
        // Almost four seconds would be some 479 steps at 120 a second. Twelve are played and the
        // rest is dropped, so that StepEnd is at the present again and no debt is carried on.
        Assert.Equal(12, Steps(9));
        Assert.InRange(pacer.StepEnd, 9 - 1e-6, 9 + 1e-6);
        int played = 0;
        // 144 pictures in a second share 120 steps, so some get none; rounding may leave the last
        // step for later.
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
    public void Slow_motions_multiply_and_a_pause_wins()
    {
        Clock clock = _game.Clock;
        object story = new(),
            blow = new();
        clock.Slow(story, 0.5f);
        clock.Slow(blow, 0.9f);
        // The same owner replaces its 0.9 instead of multiplying with it: 0.5 * 0.5 is 0.25, not
        // 0.225.
        clock.Slow(blow, 0.5f);
        Assert.Equal(0.5f * 0.5f, clock.Scale);
        clock.Pause(story);
        Assert.Equal(0, clock.Scale);
        clock.Release(story);
        clock.Release(story);
        // Neither the pause nor the slow motion of story counts any more, and the surplus release
        // has not touched the 0.5 of blow.
        Assert.Equal(0.5f, clock.Scale);
    }

    [Fact]
    public void An_end_on_the_clock_comes_later_by_slow_motion_and_pauses()
    {
        Clock clock = _game.Clock;
        // 60 of 120 steps at a quarter of the speed give 0.125, the pause gives nothing, and the
        // other 0.125 takes 30 steps at half speed. The end is thus reached with the 30th, not the
        // 29th.
        double end = clock.Time + 0.25;
        clock.Slow(this, 0.25f);
        _game.Step(60);
        clock.Pause(this);
        _game.Step(60);
        Assert.Equal(0.125, clock.Time);
        clock.Release(this);
        clock.Slow(this, 0.5f);
        _game.Step(29);
        Assert.False(clock.IsOver(end));
        _game.Step();
        Assert.True(clock.IsOver(end));
        Assert.Equal((60 + 60 + 30) / (double)Clock.StepsPerSecond, clock.RealTime);
    }

    /// <summary>Notes each part of a step. Returns a shape that meets another one as soon as it lies at zero.</summary>
    SceneObject ListenToAll()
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
        // What follows the yield is run by the game in its next step, which puts "task" into the
        // list.
        Work().Watch("work");
        _game.StepBegins += () => _calls.Add("input");
        return other;

        async Task Work()
        {
            await Task.Yield();
            _calls.Add("task");
        }

        IEnumerator Co_Every(Wait? wait, string name)
        {
            while (true)
            {
                // Waits before it notes anything, so that the start of the routine alone leaves no
                // name in the list.
                yield return wait;
                _calls.Add(name);
            }
        }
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
