/*
 * Tests tweens and sequences: when they end, in which order they call back, and what killing,
 * failing or pooling does to them. Each test starts tweens on _thing or on objects of its own,
 * moves the game on with Step and compares positions and the words in _calls. A second is 120
 * steps, so the step counts are the durations times 120, sometimes with one step of slack.
 */
using System.Collections;
using System.Numerics;
using Engine;
using Xunit;

public sealed class TweenTests : IDisposable
{
    readonly Game _game = new(log: new TestLog());
    /// <summary>
    /// Field initialisers run in the order they are written, so the game exists before this object
    /// is made.
    /// </summary>
    readonly SceneObject _thing = new("thing");
    readonly List<string> _calls = [];

    public void Dispose() => _game.Dispose();

    [Fact]
    public void It_passes_half_time_then_completes_before_a_wait_of_the_same_length()
    {
        Tween tween = _thing
            .MoveTo(new(4, 0), 0.5f)
            .With(Ease.Linear)
            .AtHalf(() => _calls.Add("half"))
            .OnCompleted(() => _calls.Add("done"))
            .OnKilled(() => _calls.Add("killed"));
        _game.Routines.Run(Co_Wait());
        _game.Step(31);
        Assert.Equal(["half"], _calls);
        _game.Step(29);
        // Tween and wait both end in step 60, and the tween must come first, so that a routine
        // waiting for the same time finds the movement complete.
        Assert.Equal(["half", "done", "waited"], _calls);
        Assert.Equal(new Vector2(4, 0), _thing.LocalPosition);
        // Killing a tween that has already completed must do nothing: "killed" would be a fourth
        // entry.
        tween.Kill();
        Assert.Equal(3, _calls.Count);

        IEnumerator Co_Wait()
        {
            yield return Wait.Seconds(0.5f);
            _calls.Add("waited");
        }
    }

    [Theory]
    [InlineData(0.1f, 12)]
    [InlineData(2.3f, 276)]
    [InlineData(10.1f, 1212)]
    [InlineData(33.3f, 3996)]
    public void Long_ones_end_on_time_too(float seconds, int steps)
    {
        // The step counts are exact, such as 33.3 times 120 = 3996. Rounding errors that add up
        // over thousands of steps would end the tween or the wait a step off.
        _thing.ScaleTo(2, seconds).OnCompleted(() => _calls.Add("tween"));
        _game.Routines.Run(Co_Wait());
        _game.Step(steps - 1);
        Assert.Empty(_calls);
        _game.Step();
        Assert.Equal(["tween", "wait"], _calls);

        IEnumerator Co_Wait()
        {
            yield return Wait.Seconds(seconds);
            _calls.Add("wait");
        }
    }

    [Fact]
    public void Killed_by_target_it_stops_where_it_is_and_lets_a_waiting_routine_go_on()
    {
        Tween tween = _thing.ScaleTo(3, 1).OnCompleted(() => _calls.Add("done")).OnKilled(() => _calls.Add("killed"));
        Routine waiting = _game.Routines.Run(Co_Wait());
        _game.Step(10);
        Assert.Equal((true, false), (_game.Tweens.Has(_thing), tween.HasEnded));
        _game.Tweens.Kill(_thing);
        // The second Kill finds nothing left, so OnKilled is still called once.
        _game.Tweens.Kill(_thing);
        _game.Step(2);
        Assert.Equal((true, false), (waiting.HasEnded, _game.Tweens.Has(_thing)));
        Assert.Equal(["killed"], _calls);
        // After 10 of 120 steps the scale is on its way from 1 to 3. Neither end value may appear,
        // as a kill neither finishes nor undoes.
        Assert.InRange(_thing.LocalScale.X, 1.01f, 2.99f);

        IEnumerator Co_Wait()
        {
            yield return tween;
        }
    }

    [Fact]
    public void One_that_fails_ends_as_if_killed_with_all_that_it_holds()
    {
        Tween inner = _game.Tweens.Run(_thing, 1, _ => throw new FormatException()).OnKilled(() => _calls.Add("inner"));
        // The error must end the part first and then the sequence that holds it, both through
        // OnKilled and without "done".
        _game.Tweens.Sequence().Append(inner).OnKilled(() => _calls.Add("outer")).OnCompleted(() => _calls.Add("done"));
        _game.Step(2);
        Assert.True(inner.HasEnded);
        Assert.Equal(["inner", "outer"], _calls);
    }

    [Fact]
    public void A_sequence_runs_one_after_the_other_and_side_by_side()
    {
        Sequence steps = _game.Tweens.Sequence(_thing);
        // The first move fills 0 to 0.5 seconds and the scaling runs beside it from 0 to 0.25. The
        // wait ends at 0.75, where the call happens, and the second move fills 0.75 to 1.25.
        steps
            .Append(_thing.MoveTo(new(1, 0), 0.5f).With(Ease.Linear))
            .Join(_thing.ScaleTo(2, 0.25f).With(Ease.Linear))
            .Wait(0.25f)
            .Call(() => _calls.Add("then"))
            .Append(_thing.MoveTo(new(3, 0), 0.5f).With(Ease.Linear))
            .OnCompleted(() => _calls.Add("done"));
        _game.Step(30);
        Assert.Equal((0.5f, 2f), (_thing.LocalPosition.X, _thing.LocalScale.X));
        // Now at step 89, one before the call at 0.75 seconds, which is step 90.
        _game.Step(59);
        Assert.Empty(_calls);
        _game.Step(31);
        Assert.Equal(["then"], _calls);
        // At step 120 the second move is half done. It starts where the first one ended, so it
        // stands at 2, midway between 1 and 3; starting from 0 would give 1.5.
        Assert.Equal(2, _thing.LocalPosition.X, 4);
        _game.Step(30);
        Assert.Equal(["then", "done"], _calls);
    }

    [Fact]
    public void What_a_sequence_moves_can_be_asked_for_killed_and_lost()
    {
        SceneObject other = new("other"),
            pooled = new("pooled");
        Sequence steps = _game.Tweens.Sequence();
        foreach (SceneObject moved in (SceneObject[])[_thing, other, pooled])
            steps.Insert(0, moved.MoveTo(new(1, 0), 0.5f).With(Ease.Linear));
        _game.Step(30);
        // The sequence was given no target of its own, so the object has to be found through the
        // part that moves it.
        Assert.True(_game.Tweens.Has(other));
        _game.Tweens.Kill(other);
        pooled.BeginNextLife();
        _game.Step(60);
        Assert.False(_game.Tweens.Has(other));
        // Killing one target and pooling another stops their parts at the half-way point, while
        // the part of the first object runs on to 1.
        Assert.Equal((1f, 0.5f, 0.5f), (_thing.LocalPosition.X, other.LocalPosition.X, pooled.LocalPosition.X));
    }

    [Fact]
    public void To_and_fro_ends_where_it_began()
    {
        // Repeat counts both ways: 2 means 30 steps out and 30 back, after which the tween is
        // gone.
        _thing.MoveTo(new(1, 0), 0.25f).Repeat(2, yoyo: true);
        _game.Step(30);
        Assert.Equal(1, _thing.LocalPosition.X, 4);
        _game.Step(30);
        Assert.Equal(0, _thing.LocalPosition.X, 4);
        Assert.False(_game.Tweens.Has(_thing));
    }

    [Fact]
    public void A_sequence_runs_evenly() =>
        Assert.Throws<NotSupportedException>(() => _game.Tweens.Sequence().With(Ease.OutQuad));
}
