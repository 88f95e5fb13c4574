using Engine;

/// <summary>
/// How fast cooldowns, lingering attacks and blessings run compared to game time. Several owners may each ask for a
/// scale; of those that haven't released theirs, the last one counts.
/// </summary>
public static class BlessingTimeHelper
{
    const float Slowest = 0.1f;

    /// <summary>
    /// The scale that counts now. Setting it here is the same as asking for it in the name of this class.
    /// </summary>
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

    /// <summary>The scaled length of a step, for timers that add up steps.</summary>
    public static float GetScaledDeltaTime(float deltaTime) => deltaTime * GlobalTimeScale;

    /// <summary>How long a wait or a lifetime takes in game time.</summary>
    public static float GetScaledDuration(float baseDuration) => baseDuration / GlobalTimeScale;

    /// <summary>How much of a cooldown has passed since that moment of game time.</summary>
    public static float GetScaledElapsedTime(double startTime) =>
        (float)(Game.Current.Clock.Time - startTime) * GlobalTimeScale;

    sealed class Wishes
    {
        public List<(object Owner, float Scale)> All { get; } = [];
    }
}
