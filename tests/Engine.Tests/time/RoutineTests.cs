/*
 * Tests how routines wait, nest, fail and stop, and how tasks and timers follow the clock of the
 * game. Most tests start a local iterator on the component in _owner, move the game on with Step
 * and compare what was noted in _calls, whose order matters as much as its content. Errors that
 * nobody handles are looked for in _log. A step is 1/120 of a second, so a wait of 0.1 seconds
 * takes 12 steps. The test runner makes a new instance for each test, so no game or list is shared
 * between them.
 */
using System.Collections;
using Engine;
using Microsoft.Extensions.Time.Testing;
using Xunit;

public sealed class RoutineTests : IDisposable
{
    readonly TestLog _log = new();
    readonly Game _game;
    readonly List<string> _calls = [];
    readonly Owner _owner;

    public RoutineTests()
    {
        // The game comes before the object, which is made without being handed one.
        _game = new Game(log: _log);
        _owner = new SceneObject("owner").Add<Owner>();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_first_stretch_runs_at_once_and_waits_end_on_time()
    {
        _owner.Run(Co_Count());
        Assert.Equal(["start"], _calls);
        // Half a second is 60 steps, so 59 must not be enough and the next one must be.
        _game.Step(59);
        Assert.Equal(["start"], _calls);
        _game.Step();
        Assert.Equal(["start", "half a second"], _calls);

        IEnumerator Co_Count()
        {
            _calls.Add("start");
            yield return Wait.Seconds(0.5f);
            _calls.Add("half a second");
        }
    }

    [Fact]
    public void Another_routine_can_be_waited_for_even_after_its_end()
    {
        Routine brief = _owner.Run(Co_Wait(Wait.Seconds(0.1f)));
        _owner.Run(Co_Then(brief, "ended"));
        _game.Step(11);
        Assert.Empty(_calls);
        // The brief routine ends with step 12; the extra step leaves room for the one that waits
        // for it. The second waiter then starts on a routine that is already over and must not
        // hang.
        _game.Step(2);
        _owner.Run(Co_Then(brief, "had ended"));
        _game.Step();
        Assert.Equal(["ended", "had ended"], _calls);
    }

    [Fact]
    public void A_routine_can_wait_until_something_is_seen()
    {
        Routine shown = _owner.Run(Co_Wait(Wait.Shown));
        // Time alone must not end this wait, however many steps pass. It takes PictureShown and
        // then a step in which the routine is looked at again.
        _game.Step(14);
        Assert.False(shown.HasEnded);
        _game.PictureShown();
        _game.Step();
        Assert.True(shown.HasEnded);
    }

    [Fact]
    public void A_task_that_fails_ends_the_routine_that_needs_its_answer_but_not_one_that_only_waits()
    {
        var answer = new TaskCompletionSource();
        // Yielding the task itself asks for its answer, so a failure ends the routine before it
        // notes "answered". Wait.Ended asks just whether the task is over, and failure counts as
        // that. The single error in the log belongs to the first routine.
        Routine asking = _owner.Run(Co_Then(answer.Task, "answered"));
        _owner.Run(Co_Then(Wait.Ended(answer.Task), "over"));
        _game.Step(14);
        Assert.False(asking.HasEnded);
        answer.SetException(new InvalidOperationException("no server"));
        _game.Step();
        Assert.True(asking.HasEnded);
        Assert.Contains("no server", Assert.Single(_log.Errors));
        Assert.Equal(["over"], _calls);
    }

    [Fact]
    public void A_pause_holds_game_time_but_not_real_time()
    {
        // The pause is held under a key, here the test itself, and Release must name the same one.
        _game.Clock.Pause(this);
        Routine game = _owner.Run(Co_Wait(Wait.Seconds(0.1f))),
            real = _owner.Run(Co_Wait(Wait.RealSeconds(0.1f)));
        _game.Step(30);
        Assert.True(real.HasEnded && !game.HasEnded);
        _game.Clock.Release(this);
        // The 30 paused steps counted nothing for the wait in game time, so it still needs its
        // full 12 steps.
        _game.Step(12);
        Assert.True(game.HasEnded);
    }

    [Fact]
    public void A_screen_that_pauses_the_game_can_wait_for_seconds()
    {
        // The flag is set on the popup, but the routine runs on its child and waits in a nested
        // iterator. Both have to take over real time from the popup, or the wait would never end
        // while the popup holds the pause.
        var popup = new SceneObject("popup") { UsesRealTime = true };
        Owner button = new SceneObject("button", popup).Add<Owner>();
        _game.Clock.Pause(popup);
        Routine inScreen = button.Run(Co_Outer()),
            inWorld = _owner.Run(Co_Outer());
        _game.Step(11);
        Assert.False(inScreen.HasEnded);
        _game.Step(2);
        Assert.Equal((true, false), (inScreen.HasEnded, inWorld.HasEnded));

        static IEnumerator Co_Outer()
        {
            yield return Co_Wait(Wait.Seconds(0.1f));
        }
    }

    [Fact]
    public void Switching_off_cleans_up_innermost_first_and_never_resumes()
    {
        Routine outer = _owner.Run(Co_Outer());
        _owner.Object.IsOn = false;
        // The lists are compared right after the switch, without a step, so the clean-up must
        // happen inside the setter.
        Assert.Equal(["inner", "outer"], _calls);
        Assert.True(outer.HasEnded);
        _game.Step(5);
        Assert.Equal(2, _calls.Count);

        IEnumerator Co_Outer()
        {
            try
            {
                yield return Co_Inner();
            }
            finally
            {
                _calls.Add("outer");
            }
        }

        IEnumerator Co_Inner()
        {
            try
            {
                // Run must have come as far as this before the object is switched off: an iterator
                // that never entered its try block would skip the finally, and "inner" would be
                // missing.
                yield return null;
                yield return Wait.Seconds(1);
            }
            finally
            {
                _calls.Add("inner");
            }
        }
    }

    [Fact]
    public void One_that_switches_off_its_own_object_ends_its_stretch_first()
    {
        _owner.Run(Co_SwitchOff());
        _game.Step();
        Assert.Equal(["still here", "clean"], _calls);

        IEnumerator Co_SwitchOff()
        {
            try
            {
                yield return null;
                _owner.Object.IsOn = false;
                // An iterator can't be disposed while its own code is running. The routine
                // therefore stays in place until the next yield, where its finally block runs and
                // "never" is left out.
                Assert.True(_owner.Object.HasRoutines);
                _calls.Add("still here");
                yield return null;
                _calls.Add("never");
            }
            finally
            {
                _calls.Add("clean");
            }
        }
    }

    [Fact]
    public void An_error_ends_the_routine_and_its_parents_up_to_a_guard()
    {
        // Without a guard the error passes from the inner iterator to its parent, which ends
        // before "went on", and is logged with the parent's name. With a guard the handler gets
        // it, the parent resumes and nothing is logged, hence the single error.
        _owner.Run(Co_Parent(false));
        _owner.Run(Co_Parent(true));
        _game.Step(2);
        Assert.Equal(["caught broken", "went on"], _calls);
        string error = Assert.Single(_log.Errors);
        Assert.Contains("Co_Parent", error);
        Assert.Contains("broken", error);

        IEnumerator Co_Parent(bool guard)
        {
            yield return guard
                ? Routine.Guarded(Co_Broken(), problem => _calls.Add("caught " + problem.Message))
                : Co_Broken();
            _calls.Add("went on");
        }

        IEnumerator Co_Broken()
        {
            yield return null;
            throw new InvalidOperationException("broken");
        }
    }

    [Fact]
    public void A_broken_condition_or_guard_ends_only_what_it_belongs_to()
    {
        Routine condition = _owner.Run(
            Co_Guarding(Wait.Until(() => throw new InvalidOperationException("blind")), problem =>
                _calls.Add(problem.Message)
            )
        );
        // Here the guard itself throws. That ends the routine around it, so "went on" is noted
        // once, by the first routine, and the log holds "worse" and not the "blind" that the guard
        // was given.
        _owner.Run(
            Co_Guarding(Wait.Until(() => throw new InvalidOperationException("blind")), _ =>
                throw new InvalidOperationException("worse")
            )
        );
        _game.Step(3);
        Assert.Equal(["blind", "went on"], _calls);
        Assert.True(condition.HasEnded);
        Assert.Contains("worse", Assert.Single(_log.Errors));

        IEnumerator Co_Guarding(Wait wait, Action<Exception> onError)
        {
            yield return Routine.Guarded(Co_Wait(wait), onError);
            _calls.Add("went on");
        }
    }

    [Fact]
    public void A_routine_that_its_guard_stops_after_a_failed_task_goes_no_further()
    {
        var answer = new TaskCompletionSource();
        // Declared before Run because the guard inside the iterator refers to it. The task fails
        // after Run has returned, so the variable is filled by the time the guard calls Stop.
        Routine? asking = null;
        asking = _owner.Run(Co_Ask());
        answer.SetException(new InvalidOperationException("no server"));
        _game.Step();
        Assert.True(asking.HasEnded);
        // A guard that has dealt with an error normally lets its parent go on; the Stop from
        // within it must win over that.
        Assert.Empty(_calls);

        IEnumerator Co_Ask()
        {
            yield return Routine.Guarded(Co_Answer(), _ => asking?.Stop());
            _calls.Add("went on");
        }

        IEnumerator Co_Answer()
        {
            yield return answer.Task;
        }
    }

    [Fact]
    public void Awaited_work_comes_back_to_the_game_one_turn_at_a_time()
    {
        int turns = 0;
        Work().Watch("work");
        for (int i = 1; i <= 3; i++)
        {
            _game.Step();
            // Each Yield puts the rest of the work in line for a later step. If work queued during
            // a step ran in that same step, turns would jump to 3 at once.
            Assert.Equal(i, turns);
        }
        Assert.Contains("no luck", Assert.Single(_log.Errors));

        async Task Work()
        {
            for (int i = 0; i < 3; i++)
            {
                await Task.Yield();
                turns++;
            }
            // Thrown in the third turn, after the count, so it disturbs none of the comparisons.
            // Watch is what brings it into the log.
            throw new InvalidOperationException("no luck");
        }
    }

    [Fact]
    public void Delays_follow_the_clock_of_the_game()
    {
        Task day = Task.Delay(TimeSpan.FromSeconds(2), _game.Clock, TestContext.Current.CancellationToken);
        // Two seconds are 240 steps, so the delay must still be open after 239.
        _game.Step(239);
        Assert.False(day.IsCompleted);
        _game.Step();
        Assert.True(day.IsCompleted);
    }

    [Fact]
    public async Task Timers_count_a_machines_sleep_once_and_no_clock_that_is_set_back()
    {
        var wall = new FakeTimeProvider();
        using var game = new Game(wallClock: wall, log: _log);
        int rings = 0;
        Task hour = Task.Delay(TimeSpan.FromHours(1), game.Clock, TestContext.Current.CancellationToken);
        await using ITimer timer = game.Clock.CreateTimer(
            _ => rings++,
            null,
            TimeSpan.FromMinutes(1),
            TimeSpan.FromMinutes(1)
        );
        Pass(TimeSpan.FromMinutes(59));
        // 59 minutes passed in one leap, and a timer due every minute rings once for it, not 59
        // times.
        Assert.Equal((1, false), (rings, hour.IsCompleted));
        // Setting the clock back counts as no time at all. The sum stays at 59 minutes, and the 59
        // seconds and 1 second that follow fill the hour exactly, which also brings the second
        // ring.
        Pass(TimeSpan.FromHours(-5));
        Pass(TimeSpan.FromSeconds(59));
        Assert.False(hour.IsCompleted);
        Pass(TimeSpan.FromSeconds(1));
        Assert.Equal((2, true), (rings, hour.IsCompleted));

        void Pass(TimeSpan time)
        {
            // AdjustTime accepts an earlier time too, which the step back of five hours needs.
            wall.AdjustTime(wall.GetUtcNow() + time);
            game.Step();
            game.Step();
        }
    }

    /// <summary>
    /// Takes any object because tests hand in routines, tasks and waits alike. If what it waits for
    /// fails, the word is never noted.
    /// </summary>
    IEnumerator Co_Then(object wait, string then)
    {
        yield return wait;
        _calls.Add(then);
    }

    static IEnumerator Co_Wait(Wait wait)
    {
        yield return wait;
    }

    sealed class Owner : Component;
}
