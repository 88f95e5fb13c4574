using Engine;

/// <summary>
/// Lets a door of the camp beckon when the result of a run has named the place behind it, where a reward is spent. The
/// door does so until it was opened once. No second door beckons before the hero comes home again.
/// </summary>
public sealed class RewardDoors
{
    const int IsNamed = 0,
        WasOpened = 1;

    static Dictionary<string, int> Known => SaveLoadDataManager.Instance.Local.shownIntroductions;

    /// <summary>The word on the door that beckons in this stay. That door lies at hand until the hero leaves.</summary>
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
