using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Brings a camp that was left open up to date when the player returns to it, since he may have played on another
/// device meanwhile.
/// </summary>
sealed class CampFollower
{
    const float MessageSeconds = 4;

    static readonly TimeSpan _leastPause = TimeSpan.FromSeconds(20);

    /// <summary>
    /// What isn't here is as old as the last start of the game, unless it lies in a <see cref="ReadCache{TResp}"/> and
    /// is asked for when a screen opens.
    /// </summary>
    readonly IReadOnlyList<CampReading> _readings;

    readonly GameCloudSaveAdapter _adapter;
    readonly Presence _presence;

    /// <summary>The server isn't asked again before this time.</summary>
    TimeSpan _next;

    /// <summary>Whether the player was away since the camp was last brought up to date.</summary>
    bool _isDue;
    Task _following = Task.CompletedTask;

    public CampFollower(GameCloudSaveAdapter adapter)
    {
        _adapter = adapter;
        _presence = new(See);
        _readings =
        [
            new(
                ReadPurse,
                static () => $"{Server.starGem} {Server.crystalStones}",
                RewardSettlement.WalletBarrierKey("StarGem"),
                RewardSettlement.WalletBarrierKey("CrystalStone")
            ),
            new(
                ReadEquipment,
                static () =>
                    string.Join(
                        ' ',
                        Server.equipment.Select(static piece => piece.instanceId).Order(StringComparer.Ordinal)
                    ),
                RewardSettlement.EquipmentBarrierKey
            ),
            new(
                static () => UserProfileService.Instance.TryGetMineAsync(forceRefresh: true),
                static () => UserProfileService.Instance.Current?.displayName
            ),
            new(static () => ShopManager.Instance.ReadForCamp(isForced: true)),
        ];
    }

    static TimeSpan Now => Game.Current.Clock.SinceStart;
    static ServerAuthorityData Server => SaveLoadDataManager.Instance.Server;

    /// <summary>Only the camp is brought up to date. In a run nothing changes under the player's hands.</summary>
    static bool IsInCamp =>
        GameManager.Instance.CurrentState == GameManager.GameState.Camp
        && GameManager.Instance.ActivePlayer is not null
        && !GameManager.Instance.onTransition;

    /// <summary>Whether the server may be asked now. The server inside the game knows of no other device.</summary>
    bool CanFollow =>
        Now >= _next
        && _following.IsCompleted
        && BackendEndpoints.IsElsewhere
        && IsInCamp
        && AuthManager.Instance.IsServerSessionReady;

    public void Begin() => _presence.Begin();

    public void End() => _presence.End();

    void See(bool wasAway)
    {
        // The run may have been taken up on another device. Then the server refuses this copy, and the player is told.
        if (wasAway && GameManager.Instance.CurrentState == GameManager.GameState.InRun)
            SaveLoadDataManager.Instance.Copies.Want();
        // Remembered, since it may be too soon to ask the server again.
        _isDue |= wasAway;
        if (!_isDue || !CanFollow)
            return;
        _isDue = false;
        _next = Now + _leastPause;
        _following = Follow();
        _following.Watch("following another device");
    }

    async Task Follow()
    {
        // The server first hears of what was done here, or its answers would lack that.
        await DurableOutboundQueue.TryFlushAsync(AuthRuntimeContext.Uid);
        // The name is compared below, and may not be known yet.
        await UserProfileService.Instance.TryGetMineAsync();
        if (!IsInCamp)
        {
            // The next camp is brought up to date instead.
            _isDue = true;
            return;
        }
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        string?[] before = Shown();
        bool hadNews = save.HasPendingCollectionInventoryPin();
        ReadTicket asked = RewardSettlement.CaptureReadTicket();
        // Before the rest is read, since a camp that is built anew takes the longest. Not while the player is asked
        // about his old run, or while another save is on its way.
        if (!save.Continues.IsNormalWaiting && !_adapter.IsExchanging)
            _adapter.PullAgain();
        await Task.WhenAll(_readings.Select(static one => one.Read()).ToList());
        // What he buys or wins here in these seconds is no news from elsewhere, and its mark must stay.
        bool isUntouched = !_readings
            .SelectMany(static one => one.OwnChanges)
            .Any(change => RewardSettlement.IsProtectedFromRead(change, asked));
        // Reading everything anew marks all of it as new, but the player has seen it where he won it.
        if (!hadNews && isUntouched)
            save.ClearPendingCollectionInventoryPin();
        AccountScopedCacheCoordinator.ForgetAnswers();
        if (IsInCamp && isUntouched && !Shown().SequenceEqual(before))
            PopupCanvasManager.Instance.ShowSystemMessage("save.followed", MessageSeconds);
    }

    string?[] Shown() => [.. _readings.Select(static one => one.Shown?.Invoke())];

    static Task ReadPurse() =>
        RewardSettlement.Reread(
            RewardSettlement.ReplayRecoveryDomains | RewardSettlement.Domain.Stone | RewardSettlement.Domain.Satiety
        );

    async Task ReadEquipment()
    {
        if (await EquipmentService.GetEquipmentAsync(forceRefresh: true) is { } now)
            EquipmentManager.Instance.ApplyServerList(now);
        else
            _isDue = true; // The line is down, so nothing else was heard either.
    }
}
