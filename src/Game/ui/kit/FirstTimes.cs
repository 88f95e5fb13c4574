using Engine;

/// <summary>Explains something only the first few times that its screen is opened on this device.</summary>
public sealed class FirstTimes : Component
{
    /// <summary>The name under which the device counts the openings.</summary>
    public required string key;
    public required int times;
    public required Box shown;

    protected override void Enabled()
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        int before = store.GetInt(key);
        shown.Object.IsOn = before < times;
        if (!shown.Object.IsOn)
            return;
        store.SetInt(key, before + 1);
        store.FlushSoon();
    }
}
