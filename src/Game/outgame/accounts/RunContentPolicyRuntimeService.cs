/// <summary>The policy in force now. Nobody sends one yet, so it switches nothing off.</summary>
public static partial class RunContentPolicyRuntimeService
{
    public static RunContentPolicySnapshot GetCurrentSnapshot() => RunContentPolicySnapshot.EmbeddedEmpty;
    public static RunContentPolicyDto CloneCurrentDto() => GetCurrentSnapshot().ToDto();

    public static bool IsBlessDisabled(int itemId) => OfRun.IsBlessDisabled(itemId);
    public static bool IsKarmaPositiveDisabled(string? effectId) => OfRun.IsKarmaPositiveDisabled(effectId);
    public static bool IsKarmaNegativeDisabled(string? effectId) => OfRun.IsKarmaNegativeDisabled(effectId);

    /// <summary>A run keeps the one that it began with.</summary>
    static RunContentPolicySnapshot OfRun =>
        RunContentPolicySnapshot.TryFromDto(SaveLoadDataManager.Instance?.ActiveRun.runContentPolicy, out RunContentPolicySnapshot pinned) ? pinned : GetCurrentSnapshot();
}
