using Engine;

/// <summary>
/// Which blessings and karma effects are switched off now. The server's last word is kept on the device and counts
/// until there is a newer one. A run keeps the policy that it began with.
/// </summary>
public static class RunContentPolicyRuntimeService
{
    const string LastKnownGoodPrefsKey = "ops.runContentPolicy.lastKnownGood.prod.v1";

    public static RunContentPolicySource Source => Game.Own<State>().Source;

    /// <summary>Reads what the device has kept, once.</summary>
    public static void InitializeFromLastKnownGood() => GetCurrentSnapshot();

    public static RunContentPolicySnapshot GetCurrentSnapshot()
    {
        State state = Game.Own<State>();
        if (state.Current is null)
            (state.Current, state.Source) = Load();
        return state.Current;
    }

    /// <summary>
    /// Takes over the server's policy. The old one stays when there is none, or when one of its entries is wrong.
    /// </summary>
    public static bool TryApplyDto(RunContentPolicyDto? document)
    {
        RunContentPolicySnapshot current = GetCurrentSnapshot();
        if (!RunContentPolicySnapshot.TryFromDto(document, out RunContentPolicySnapshot sent))
            return false;
        State state = Game.Own<State>();
        state.Source = RunContentPolicySource.Remote;
        if (sent.ContentEquals(current))
            return true;
        state.Current = sent;
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetText(LastKnownGoodPrefsKey, Game.Own<WireJson>().Write(new CacheEnvelope { policy = sent.ToDto() }));
        store.Flush();
        return true;
    }

    public static RunContentPolicyDto CloneCurrentDto() => GetCurrentSnapshot().ToDto();

    public static bool IsBlessDisabled(int itemId) => ReadOfRun().IsBlessDisabled(itemId);

    public static bool IsKarmaPositiveDisabled(string effectId) => ReadOfRun().IsKarmaPositiveDisabled(effectId);

    public static bool IsKarmaNegativeDisabled(string effectId) => ReadOfRun().IsKarmaNegativeDisabled(effectId);

    static RunContentPolicySnapshot ReadOfRun() =>
        RunContentPolicySnapshot.TryFromDto(
            SaveLoadDataManager.Instance.ActiveRun.runContentPolicy,
            out RunContentPolicySnapshot pinned
        )
            ? pinned
            : GetCurrentSnapshot();

    static (RunContentPolicySnapshot, RunContentPolicySource) Load()
    {
        string kept = Game.Of<KeyValueStore>().GetText(LastKnownGoodPrefsKey);
        if (kept.Length > 0)
            try
            {
                if (
                    RunContentPolicySnapshot.TryFromDto(
                        Game.Own<WireJson>().Read<CacheEnvelope>(kept)?.policy,
                        out RunContentPolicySnapshot policy
                    )
                )
                    return (policy, RunContentPolicySource.LastKnownGood);
                Log.Warning("[RunContentPolicy] last-known-good cache is invalid; using embedded empty policy.");
            }
            catch (WireJsonException problem)
            {
                Log.Warning(
                    "[RunContentPolicy] last-known-good load failed; using embedded empty policy. "
                        + $"error={problem.GetType().Name}"
                );
            }
        return (RunContentPolicySnapshot.EmbeddedEmpty, RunContentPolicySource.EmbeddedFallback);
    }

    sealed class State
    {
        /// <summary>Null until it has been read from this device.</summary>
        public RunContentPolicySnapshot? Current { get; set; }
        public RunContentPolicySource Source { get; set; }
    }

    sealed class CacheEnvelope
    {
        public RunContentPolicyDto? policy;
    }
}

public enum RunContentPolicySource
{
    EmbeddedFallback = 0,
    LastKnownGood = 1,
    Remote = 2,
}
