using Engine;

/// <summary>
/// The result of a run names the places where new rewards are spent. The door to such a place then beckons until the
/// player has opened it once. Only one door beckons at a time, and the next one only after another run.
/// </summary>
public sealed class RewardDoors
{
    /// <summary>
    /// What is stored for a place: that a result has named it, and that the player has opened its door.
    /// </summary>
    const int IsNamed = 0,
        WasOpened = 1;

    static Dictionary<string, int> Known => SaveLoadDataManager.Instance.Local.shownIntroductions;

    /// <summary>
    /// The word on the door that beckons, or has beckoned, since the hero came home. <see cref="CampDrawer"/> keeps
    /// that door outside all the time.
    /// </summary>
    public TextRecord? Word { get; private set; }

    public void Name(ItemUse use) => Known.TryAdd(KeyOf(use.place), IsNamed);

    public void ComeHome() => Word = null;

    public void Choose(IEnumerable<CampDoor> doors) =>
        Word ??= doors.FirstOrDefault(static door => door.Object.IsOn && IsAwaited(door.Word))?.Word;

    public bool Beckons(TextRecord? word) => word == Word && IsAwaited(word);

    public void Open(TextRecord? word)
    {
        if (IsAwaited(word))
            Known[KeyOf(word!)] = WasOpened; // An awaited door always has a word.
    }

    static bool IsAwaited(TextRecord? word) =>
        word is not null && Known.TryGetValue(KeyOf(word), out int state) && state == IsNamed;

    static string KeyOf(TextRecord word) => $"reward_door_{word.Name}";
}
