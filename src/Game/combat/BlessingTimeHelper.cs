using Engine;

/// <summary>
/// How fast cooldowns, carried attacks and blessings run beside game time. Each owner has a wish of its own; the last
/// one that is left counts.
/// </summary>
public static class BlessingTimeHelper
{
    const float Slowest = 0.1f;

    /// <summary>Set without an owner, it is the wish of nobody in particular.</summary>
    public static float GlobalTimeScale
    {
        get => Game.Find<Wishes>() is { All: [.., var last] } ? last.Scale : 1;
        set => SetTimeScale(typeof(BlessingTimeHelper), value);
    }

    public static void SetTimeScale(object owner, float scale)
    {
        Wishes wishes = Game.Own<Wishes>();
        wishes.All.RemoveAll(wish => wish.Owner == owner);
        wishes.All.Add((owner, Math.Max(Slowest, scale)));
    }

    public static void ReleaseTimeScale(object owner) => Game.Own<Wishes>().All.RemoveAll(wish => wish.Owner == owner);

    /// <summary>How much a step counts for timers that add up steps.</summary>
    public static float GetScaledDeltaTime(float deltaTime) => deltaTime * GlobalTimeScale;

    /// <summary>How long a wait or a lifetime takes.</summary>
    public static float GetScaledDuration(float baseDuration) => baseDuration / GlobalTimeScale;

    /// <summary>How much of a cooldown has passed since a moment of game time.</summary>
    public static float GetScaledElapsedTime(double startTime) =>
        (float)(Game.Current.Clock.Time - startTime) * GlobalTimeScale;

    sealed class Wishes
    {
        public List<(object Owner, float Scale)> All { get; } = [];
    }
}
