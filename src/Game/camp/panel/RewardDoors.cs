using Engine;

/// <summary>
/// A result has named the place where a reward is spent. At home the door of that name beckons until it was opened
/// once. No second one does before the hero comes home again.
/// </summary>
public sealed class RewardDoors
{
    const int IsNamed = 0,
        WasOpened = 1;

    static Dictionary<string, int> Known => SaveLoadDataManager.Instance.Local.shownIntroductions;

    /// <summary>The word on the door of this stay. It lies at hand until he leaves, also when it was opened.</summary>
    public TextRecord? Word { get; private set; }

    public void Name(ItemUse use) => Known.TryAdd(KeyOf(use.place), IsNamed);

    public void ComeHome() => Word = null;

    public void Choose(IEnumerable<CampDoor> doors) =>
        Word ??= doors.FirstOrDefault(static door => door.Object.IsOn && IsAwaited(door.Word))?.Word;

    public bool Beckons(TextRecord? word) => word == Word && IsAwaited(word);

    public void Open(TextRecord? word)
    {
        if (IsAwaited(word))
            Known[KeyOf(word!)] = WasOpened; // Only a word is awaited.
    }

    static bool IsAwaited(TextRecord? word) =>
        word is not null && Known.TryGetValue(KeyOf(word), out int state) && state == IsNamed;

    static string KeyOf(TextRecord word) => $"reward_door_{word.Name}";
}
