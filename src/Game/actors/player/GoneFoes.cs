using Engine;

/// <summary>
/// Knows who stood where until a moment ago. Foes are quicker than hands: whoever presses now has decided on what he
/// saw then.
/// </summary>
sealed class GoneFoes
{
    /// <summary>How long an ordinary hand takes from seeing something to pressing.</summary>
    public const float HandSeconds = 0.42f;

    /// <summary>A press may have waited until the hero was free to answer it.</summary>
    const float RememberedSeconds = HandSeconds + PlayerController.WaitingSeconds;

    readonly Clock _clock = Game.Current.Clock;

    /// <summary>The oldest first.</summary>
    readonly List<(Ref<Enemy> Foe, Grid Cell, double At)> _left = [];

    /// <summary>Call it when a foe begins to leave a cell, in whatever way.</summary>
    public void Remember(Enemy foe, Grid left)
    {
        int old = 0;
        while (old < _left.Count && _clock.IsRealOver(_left[old].At + RememberedSeconds))
            old++;
        _left.RemoveRange(0, old);
        _left.Add((foe, left, _clock.RealTime));
    }

    /// <summary>
    /// Whether a foe stands on that cell, or is about to, and came too late for the player to see it before he pressed.
    /// </summary>
    /// <param name="pressedAt">In real time. The hero may have been busy since.</param>
    public bool HaveJustTaken(Grid cell, double pressedAt)
    {
        double seenAt = pressedAt - HandSeconds;
        return (cell.GridEntity ?? cell.ReservedBy) is Enemy foe
            && (
                foe.MoveSystem.HasMovedWithin((float)(_clock.RealTime - seenAt))
                || _left.Exists(one => one.Foe.Now == foe && one.At >= seenAt)
            );
    }

    /// <param name="who">Left out, it may have been any foe, also one who has fallen there.</param>
    /// <param name="isInRhythm">That hand strikes on and on, and sees it only after two or three presses.</param>
    public bool StoodOn(Grid? cell, Enemy? who = null, bool isInRhythm = false)
    {
        float within = isInRhythm ? RememberedSeconds : HandSeconds;
        foreach ((Ref<Enemy> foe, Grid left, double at) in _left)
            if (left == cell && !_clock.IsRealOver(at + within) && (who is null || foe.Now == who))
                return true;
        return false;
    }
}
