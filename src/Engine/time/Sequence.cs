/*
 * Plays member tweens on a timeline of its own, as a tween whose length grows with each addition.
 * The sequence stays on the list of `Tweens` and is stepped there; its members are taken off it,
 * and `Apply` shows each at its own time.
 */
namespace Engine;

/// <summary>Tweens, pauses and calls one after the other or side by side.</summary>
public sealed class Sequence : Tween
{
    readonly List<(float Start, Tween Tween)> _members = [];
    float _lastStart;

    internal Sequence(Tweens tweens, object? target)
        : base(tweens, target, 0, begin: null, apply: null) { }

    /// <summary>After all that is there so far.</summary>
    public Sequence Append(Tween tween) => Insert(Seconds, tween);

    /// <summary>Together with the one added last.</summary>
    public Sequence Join(Tween tween) => Insert(_lastStart, tween);

    public Sequence Insert(float second, Tween tween)
    {
        if (float.IsInfinity(tween.FullSeconds))
            throw new NotSupportedException("What never ends can't be a part of a sequence.");
        // Off the list, or `Tweens` would step it as well by its own start.
        tween.Join();
        _members.Add((second, tween));
        _lastStart = second;
        // `FullSeconds` counts delay and rounds as they are now, so set them before adding. At
        // length 2, one second inserted at 1.5 gives 2.5; at 0.5 it stays 2.
        Seconds = Math.Max(Seconds, second + tween.FullSeconds);
        return this;
    }

    public Sequence Wait(float seconds)
    {
        // A following `Join` starts with the pause, and `Append` after it.
        _lastStart = Seconds;
        Seconds += seconds;
        return this;
    }

    /// <summary>
    /// A tween of no length completes when first shown; a plain kill before that drops the call.
    /// </summary>
    public Sequence Call(Action then) =>
        Append(new Tween(Game.Current.Tweens, Target, 0, begin: null, apply: null).OnCompleted(then));

    public override Tween With(Ease ease) =>
        throw new NotSupportedException("A sequence runs evenly; its members have eases.");

    public override Tween Repeat(int rounds, bool yoyo = false) =>
        throw new NotSupportedException("A sequence runs once; its members can be repeated.");

    private protected override void Apply(float part)
    {
        float time = part * Seconds;
        foreach ((float start, Tween tween) in _members)
        {
            if (tween.HasEnded)
                continue;
            if (tween.HasLostTarget)
                tween.Kill();
            // At the end all of them are over, whatever the sums of their lengths have lost.
            else if (part >= 1)
                tween.Show(tween.FullSeconds);
            else if (time >= start + tween.Delay - Clock.Same)
                tween.Show(time - start - tween.Delay);
        }
    }

    private protected override void KillMembers()
    {
        // After a kill at the end, members have already completed, so this passes over them.
        foreach ((_, Tween tween) in _members)
            tween.Kill();
    }

    internal override bool Moves(object target) =>
        base.Moves(target) || (!HasEnded && _members.Exists(member => member.Tween.Moves(target)));

    internal override void KillFor(object target, bool atEnd)
    {
        // Otherwise only matching members end, and the others keep their times.
        if (Target == target)
            Kill(atEnd);
        else
            foreach ((_, Tween tween) in _members)
                tween.KillFor(target, atEnd);
    }
}
