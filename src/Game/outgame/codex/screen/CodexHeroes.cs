using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>The stories of heroes who belong together.</summary>
public sealed class CodexHeroes : CodexPage
{
    List<HeroDictionaryEntry> _entries = [];

    public override (int, int) Count =>
        (_entries.Count(static entry => Save.IsHeroDictionaryCompleted(entry.id)), _entries.Count);

    public override bool HasNews => CodexNews.HasHeroDictionaryAttention();

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>Only the first button that claims a reward is gold.</summary>
    public bool IsFirstToClaim(HeroDictionaryEntry entry) => _entries.Find(CodexNews.CanClaim) == entry;

    /// <summary>
    /// First the stories whose reward can be claimed, then the completed ones. One that is claimed now keeps its place,
    /// so nothing moves away under the finger.
    /// </summary>
    public override void Lay()
    {
        _entries =
        [
            .. DataManager.Instance.HeroDictionaryDB.Entries.OrderBy(static entry =>
                CodexNews.CanClaim(entry) ? 0
                : Save.IsHeroDictionaryCompleted(entry.id) ? 1
                : 2
            ),
        ];
        BlessDictionaryPopupUI book = Object.NeedInParents<BlessDictionaryPopupUI>();
        rows.Show(_entries, (HeroDictionarySlotUI row, HeroDictionaryEntry entry) => row.Setup(entry, book));
    }

    public override async Task Read()
    {
        if (AuthRuntimeContext.Uid.Length == 0)
            return;
        ServerAnswer<HeroDictionaryStateResponse> told = await BackendClient.Ask(
            BackendClients.HeroDictionary.GetStateAsync(CancellationToken.None)
        );
        if (told.Granted is { } answer && Save.IsLocalOwnedBy(AuthRuntimeContext.Uid))
            Save.MergeHeroDictionaryCompletedIds(answer.claimedAchievementIds);
    }
}
