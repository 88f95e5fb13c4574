namespace Engine;

/// <summary>Something that a routine can wait for by yielding it.</summary>
public interface IEnding
{
    bool HasEnded { get; }
}

/// <summary>
/// What a routine yields to wait. Besides these it can yield null (the next step), a task, a tween, the handle of
/// another routine, or an iterator, which then is part of it.
/// </summary>
public abstract class Wait : IEnding
{
    public static Wait EndOfStep { get; } = new StepEnd();

    /// <summary>Waits until another picture has been on the screen. Only covers need it.</summary>
    public static Wait Shown => new PictureShown();

    public abstract bool HasEnded { get; }

    /// <summary>
    /// In the time of the tree whose routine waits: real time on screens; game time in the world, which stands still in
    /// a pause.
    /// </summary>
    public static Wait Seconds(float seconds) => new TreeSeconds(seconds);

    public static Wait RealSeconds(float seconds) => new RealTimeSeconds(seconds);

    public static Wait Until(Func<bool> condition) => new Condition(condition);

    public static Wait While(Func<bool> condition) => new Condition(() => !condition());

    /// <param name="mostSeconds">In real time. Whoever waits for others looks afterwards whether they came.</param>
    public static Wait While(Func<bool> condition, float mostSeconds)
    {
        Clock clock = Game.Current.Clock;
        double end = clock.RealTime + mostSeconds;
        return new Condition(() => clock.IsRealOver(end) || !condition());
    }

    /// <summary>
    /// Goes on also when the task has failed. A routine that yields the task itself would end by its error.
    /// </summary>
    public static Wait Ended(Task task) => new Condition(() => task.IsCompleted);

    public static Wait Ended(Task task, float mostSeconds) => While(() => !task.IsCompleted, mostSeconds);

    /// <summary>Called with the object whose routine waits, when the wait begins.</summary>
    internal virtual void Begin(SceneObject waiting) { }

    sealed class StepEnd : Wait
    {
        public override bool HasEnded => true;
    }

    sealed class TreeSeconds(float seconds) : Wait
    {
        readonly Clock _clock = Game.Current.Clock;
        readonly double _end = Game.Current.Clock.Time + seconds,
            _realEnd = Game.Current.Clock.RealTime + seconds;
        bool _isReal;
        public override bool HasEnded => _isReal ? _clock.IsRealOver(_realEnd) : _clock.IsOver(_end);

        internal override void Begin(SceneObject waiting) => _isReal = waiting.UsesRealTime;
    }

    sealed class RealTimeSeconds(float seconds) : Wait
    {
        readonly Clock _clock = Game.Current.Clock;
        readonly double _end = Game.Current.Clock.RealTime + seconds;
        public override bool HasEnded => _clock.IsRealOver(_end);
    }

    sealed class Condition(Func<bool> condition) : Wait
    {
        public override bool HasEnded => condition();
    }

    sealed class PictureShown : Wait
    {
        readonly Clock _clock = Game.Current.Clock;
        readonly long _before = Game.Current.Clock.PicturesShown;
        public override bool HasEnded => _clock.PicturesShown > _before;
    }
}
