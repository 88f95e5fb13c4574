using Engine;

/// <summary>How a hero is steered, as far as somebody who skipped the lessons hasn't done it yet. Kept on the device: it's his hands that know it.</summary>
public sealed class UntaughtPresses
{
    const string Key = "untaught_presses";

    Press _left = (Press)Game.Of<KeyValueStore>().GetInt(Key);

    [Flags]
    public enum Press
    {
        None = 0,
        Tap = 1,
        Hold = 2,
    }

    public bool IsNone => _left == Press.None;

    public bool Has(Press press) => (_left & press) != 0;
    public void Expect(Press press = Press.Tap | Press.Hold) => Keep(_left | press);
    /// <summary>Somebody plays here now who knows it from elsewhere.</summary>
    public void Forget() => Keep(Press.None);
    public void Learn(Press press) => Keep(_left & ~press);

    void Keep(Press left)
    {
        if (_left == left) return;
        _left = left;
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(Key, (int)left);
        store.Flush();
    }
}
