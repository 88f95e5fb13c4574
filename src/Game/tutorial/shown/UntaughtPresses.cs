using Engine;

/// <summary>
/// Remembers which kinds of presses a player who has skipped the lessons hasn't tried yet, and which heroes' skills he
/// has never used. This is kept on the device and not with the account, since it is about the person who plays here.
/// </summary>
public sealed class UntaughtPresses
{
    const string Key = "untaught_presses",
        SkillsKey = "used_skills";

    Press _left = (Press)Game.Of<KeyValueStore>().GetInt(Key);

    /// <summary>A bit for each hero.</summary>
    int _skills = Game.Of<KeyValueStore>().GetInt(SkillsKey);

    [Flags]
    public enum Press
    {
        None = 0,
        Tap = 1,
        Hold = 2,
    }

    /// <summary>Real time of the newest step of any hero; long ago before the first one.</summary>
    public double WalkedAt { get; set; } = double.NegativeInfinity;

    public bool IsNone => _left == Press.None;

    public bool Has(Press press) => (_left & press) != 0;

    public void Expect(Press press = Press.Tap | Press.Hold) => Keep(_left | press);

    /// <summary>Call it when another player signs in here, who has learnt the presses elsewhere.</summary>
    public void Forget() => Keep(Press.None);

    public void Learn(Press press) => Keep(_left & ~press);

    public bool HasUsedSkillOf(PlayerType hero) => (_skills & 1 << (int)hero) != 0;

    public void UseSkillOf(PlayerType hero)
    {
        if (HasUsedSkillOf(hero))
            return;
        _skills |= 1 << (int)hero;
        Store(SkillsKey, _skills);
    }

    void Keep(Press left)
    {
        if (_left == left)
            return;
        _left = left;
        Store(Key, (int)left);
    }

    static void Store(string key, int value)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(key, value);
        store.FlushSoon();
    }
}
