/*
 * Holds the chosen mode in one component that outlives scene changes, and hands its rate to the
 * application. Created loads the stored mode and applies it; SetFrameRateMode applies a new one
 * and stores it. The static methods reach the component through Instance, which makes one if none
 * is registered.
 */
using Engine;

/// <summary>How many pictures a second the player wants. The numbers are stored on this device.</summary>
public enum FrameRateMode
{
    BatterySaving = 0,
    Standard = 1,
    HighPerformance = 2,
}

/// <summary>Applies the player's choice of pictures a second, from the start of the game on.</summary>
public sealed class FrameSetter : Component
{
    const string FRAME_RATE_MODE_KEY = "FrameRateMode";

    FrameRateMode currentMode = FrameRateMode.Standard;

    /// <summary>
    /// Relies on Created to register the new component, so that later calls find it.
    /// </summary>
    public static FrameSetter Instance => Game.Find<FrameSetter>() ?? new SceneObject("FrameSetter").Add<FrameSetter>();

    public static void SetHighPerformanceMode() => Instance.SetFrameRateMode(FrameRateMode.HighPerformance);

    public static FrameRateMode GetCurrentFrameRateMode() => Instance.GetCurrentMode();

    public FrameRateMode GetCurrentMode() => currentMode;

    public int GetCurrentFrameRate() =>
        currentMode switch
        {
            FrameRateMode.BatterySaving => 30,
            FrameRateMode.HighPerformance => 120,
            _ => 60,
        };

    public void SetFrameRateMode(FrameRateMode mode)
    {
        if (mode == currentMode)
            return;
        currentMode = mode;
        Apply();
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(FRAME_RATE_MODE_KEY, (int)mode);
        store.Flush();
    }

    protected override void Created()
    {
        if (Game.Find<FrameSetter>() is not null)
        {
            // A second component leaves before it registers or applies anything, so the first
            // one's mode stays in force.
            Object.Destroy();
            return;
        }
        Game.Add(this);
        Object.StaysOnLoad = true;
        // The cast accepts any number: a stored 7 stays 7, and GetCurrentFrameRate then gives 60.
        currentMode = (FrameRateMode)Game.Of<KeyValueStore>().GetInt(FRAME_RATE_MODE_KEY, (int)currentMode);
        Apply();
    }

    protected override void Destroyed()
    {
        // A duplicate that Created has destroyed was never registered, so it must not remove
        // anything.
        if (Game.Find<FrameSetter>() == this)
            Game.Remove(this);
    }

    void Apply() => Game.Application.PicturesPerSecond = GetCurrentFrameRate();
}
