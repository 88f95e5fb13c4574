using Engine;

/// <summary>From which part of a step or blow on a tap is kept until its end: 0 for all of it, 1 for none.</summary>
public static class InputBufferSettings
{
    public const string PlayerPrefsKey = "control_input_buffer_threshold";

    public static float Threshold
    {
        get => Math.Clamp(Game.Of<KeyValueStore>().GetFloat(PlayerPrefsKey), 0, 1);
        set
        {
            KeyValueStore store = Game.Of<KeyValueStore>();
            store.SetFloat(PlayerPrefsKey, Math.Clamp(value, 0, 1));
            store.FlushSoon();
        }
    }

    public static bool CanBufferDuringAction(float elapsed, float duration, float threshold)
    {
        if (threshold <= 0)
            return true;
        return threshold < 1 && duration > 0 && elapsed >= threshold * duration;
    }
}
