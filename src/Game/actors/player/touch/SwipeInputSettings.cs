using Engine;

/// <summary>Whether swipes steer the hero. They don't until the player wishes it.</summary>
public static class SwipeInputSettings
{
    public const string PlayerPrefsKey = "control_swipe_enabled";

    public static bool Enabled
    {
        get => Game.Of<KeyValueStore>().GetInt(PlayerPrefsKey) == 1;
        set
        {
            KeyValueStore store = Game.Of<KeyValueStore>();
            store.SetInt(PlayerPrefsKey, value ? 1 : 0);
            store.FlushSoon();
        }
    }
}
