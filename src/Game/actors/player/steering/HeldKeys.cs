using System.Numerics;
using Engine;

/// <summary>
/// The keys that steer the hero. Several may be down at once: the newest press counts, but quick hands press the next
/// key before they let go of the last one, and mean two steps.
/// </summary>
sealed class HeldKeys(PlayerController steering)
{
    /// <summary>
    /// Two keys that are pressed at nearly the same time are a slip of the finger: only the later one counts.
    /// </summary>
    const float SlipSeconds = 0.05f;

    /// <summary>
    /// The press that was replaced by the one that counts now; null for none. It may still become a tap.
    /// </summary>
    Press? _earlier;

    public void Listen()
    {
        InputDirection keys = Game.Of<PlayerInputAction>().Move;
        keys.Began += Begin;
        keys.Resumed += Resume;
        keys.Ended += End;
        keys.Passed += EndEarlier;
    }

    public void StopListening()
    {
        InputDirection keys = Game.Of<PlayerInputAction>().Move;
        keys.Began -= Begin;
        keys.Resumed -= Resume;
        keys.Ended -= End;
        keys.Passed -= EndEarlier;
    }

    public void Forget() => _earlier = null;

    void Begin(Vector2 way)
    {
        if (!steering.Listens)
        {
            steering.FlushInputsAndActions();
            return;
        }
        _earlier =
            steering.HeldPress.Now is { IsResumed: false } press && !steering.isCharging && press.Lasts(SlipSeconds)
                ? press
                : null;
        steering.HeldPress.Begin(new(PlayerController.ConvertInputToDirection(way), Glance.Now));
    }

    /// <summary>A press counts again, since the key that had replaced it was let go.</summary>
    void Resume(Vector2 way)
    {
        if (steering.Listens)
            steering.HeldPress.Begin(
                new(PlayerController.ConvertInputToDirection(way), Glance.Now) { IsResumed = true }
            );
    }

    void End(Vector2 way)
    {
        if (!steering.Listens)
            steering.FlushInputsAndActions();
        else if (steering.HeldPress.Now is not { IsVirtual: true })
            steering.HeldPress.End();
    }

    /// <summary>A key was let go that a later one had replaced.</summary>
    void EndEarlier(Vector2 way)
    {
        if (_earlier is not { } earlier || earlier.Way != PlayerController.ConvertInputToDirection(way))
            return;
        _earlier = null;
        if (steering.Listens && !steering.isCharging)
            steering.HeldPress.EndEarlier(earlier);
    }
}
