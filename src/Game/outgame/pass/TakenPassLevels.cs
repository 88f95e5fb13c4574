using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static PassService;

/// <summary>
/// The levels up to which the player has claimed rewards, as long as the server's last answer lacks these claims. A
/// level stands here only while its claim waits in the queue, or when it was paid: nobody could claim a reward that
/// looks taken.
/// </summary>
sealed class TakenPassLevels
{
    readonly Dictionary<string, PendingPassClaimState> _levels = [];

    static KeyValueStore Kept => Game.Of<KeyValueStore>();

    /// <summary>
    /// Called when a claim is in the queue. It is also stored, and counts after a restart as long as the claim still
    /// waits.
    /// </summary>
    public void Mark(string passId, int free, int premium)
    {
        _levels[passId] = new() { freeClaimedLevel = free, premiumClaimedLevel = premium };
        Kept.SetText(
            KeyOf(AuthRuntimeContext.Uid, passId),
            string.Create(CultureInfo.InvariantCulture, $"{free}|{premium}")
        );
        Kept.Flush();
    }

    /// <summary>Called when a claim has ended. Only what it has paid still counts as taken.</summary>
    public void Settle(string uid, string passId, List<PassClaimedLevelDto> paid)
    {
        // A later claim still waits, and covers more levels.
        if (IsClaimed(uid, passId))
            return;
        Forget(uid, passId);
        if (paid.Count > 0 && uid == AuthRuntimeContext.Uid)
            _levels[passId] = new()
            {
                freeClaimedLevel = LargestOf(paid, "free"),
                premiumClaimedLevel = LargestOf(paid, "premium"),
            };
    }

    public void PutOn(BattlePassDetail pass)
    {
        if (Find(pass.passId) is not { } taken)
            return;
        pass.freeClaimedLevel = Math.Max(pass.freeClaimedLevel, taken.freeClaimedLevel);
        pass.premiumClaimedLevel = Math.Max(pass.premiumClaimedLevel, taken.premiumClaimedLevel);
    }

    /// <param name="fresh">The pass as the server has just told it.</param>
    public void Hear(BattlePassDetail fresh)
    {
        if (!IsAhead(fresh.passId, fresh.freeClaimedLevel, fresh.premiumClaimedLevel))
            Forget(AuthRuntimeContext.Uid, fresh.passId);
    }

    /// <summary>Whether more looks taken than up to these levels.</summary>
    public bool IsAhead(string passId, int free, int premium) =>
        Find(passId) is { } taken && (taken.freeClaimedLevel > free || taken.premiumClaimedLevel > premium);

    /// <summary>
    /// Forgets everything, since another account plays from now on. The claims of this player stay on the disk.
    /// </summary>
    public void Clear() => _levels.Clear();

    public static int LargestOf(List<PassClaimedLevelDto> paid, string track) =>
        paid.Where(level => level.track.Equals(track, StringComparison.OrdinalIgnoreCase))
            .Select(static level => level.level)
            .DefaultIfEmpty()
            .Max();

    PendingPassClaimState? Find(string passId)
    {
        if (_levels.TryGetValue(passId, out PendingPassClaimState? known))
            return known;
        string[] written = Kept.GetText(KeyOf(AuthRuntimeContext.Uid, passId)).Split('|');
        if (
            written.Length < 2
            || !int.TryParse(written[0], CultureInfo.InvariantCulture, out int free)
            || !IsClaimed(AuthRuntimeContext.Uid, passId)
        )
            return null;
        return _levels[passId] = new()
        {
            freeClaimedLevel = free,
            premiumClaimedLevel = int.TryParse(written[1], CultureInfo.InvariantCulture, out int premium) ? premium : 0,
        };
    }

    void Forget(string uid, string passId)
    {
        if (uid == AuthRuntimeContext.Uid)
            _levels.Remove(passId);
        if (!Kept.Has(KeyOf(uid, passId)))
            return;
        Kept.Delete(KeyOf(uid, passId));
        Kept.Flush();
    }

    static bool IsClaimed(string uid, string passId) =>
        DurableOutboundQueue
            .SnapshotForUid(uid)
            .Any(item =>
                item.type == QueueItemType.PassClaimAll
                && item.Payload<DurableOutboundQueue.PassClaimAllPayload>()?.passId == passId
            );

    static string KeyOf(string uid, string passId) => $"pass_pending_claim:{(uid.Length > 0 ? uid : "anon")}:{passId}";
}
