using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Draws the red dots on the doors of the camp. Nothing of them is kept: each is worked out anew when something has changed, and
/// what only the server knows is asked for, one after the other.
/// </summary>
public sealed class CampPinCoordinator
{
    const float RemoteDelaySeconds = 0.35f;

    readonly CampPanelController _owner;
    readonly PinSource[] _sources;
    Routine? _remote, _post;

    public CampPinCoordinator(CampPanelController owner)
    {
        _owner = owner;
        _sources =
        [
            PinSource.Of(static () => Save?.NewEquipment, marks => marks.Changed += RefreshEquipment, marks => marks.Changed -= RefreshEquipment),
            PinSource.Of(static () => Save?.NewStones, marks => marks.Changed += RefreshStones, marks => marks.Changed -= RefreshStones),
            PinSource.Of(static () => Save?.NewItems, marks => marks.Changed += RefreshThings, marks => marks.Changed -= RefreshThings),
        ];
    }

    static SaveLoadDataManager? Save => SaveLoadDataManager.InstanceOrNone;

    public void Bind()
    {
        foreach (PinSource source in _sources) source.Bind();
    }

    public void Unbind()
    {
        _remote?.Stop();
        _post?.Stop();
        foreach (PinSource source in _sources) source.Unbind();
    }

    public void RequestRefreshAll()
    {
        Bind();
        foreach (CampPinTarget target in Enum.GetValues<CampPinTarget>())
            if (target is not (CampPinTarget.Pass or CampPinTarget.Post)) Refresh(target);
        if (_owner.IsActive && _remote is not { HasEnded: false }) _remote = _owner.Run(Co_RefreshRemote());
    }

    public void RequestRefresh(CampPinTarget target)
    {
        Bind();
        if (target == CampPinTarget.Post) RefreshPost();
        else Refresh(target);
    }

    public void SetVisible(CampPinTarget target, bool visible) => _owner.SetPinVisible(target, visible);

    /// <summary>From what the device knows.</summary>
    static bool IsWaiting(CampPinTarget target) => target switch
    {
        CampPinTarget.EquipmentInventory => Save?.HasPendingEquipmentInventoryPin() == true,
        CampPinTarget.StoneInventory => Save?.HasPendingStoneInventoryPin() == true,
        CampPinTarget.CollectionInventory => Save?.HasPendingCollectionInventoryPin() == true,
        _ => false,
    };

    void Refresh(CampPinTarget target) => SetVisible(target, IsWaiting(target));
    void RefreshEquipment() => Refresh(CampPinTarget.EquipmentInventory);
    void RefreshStones() => Refresh(CampPinTarget.StoneInventory);
    void RefreshThings() => Refresh(CampPinTarget.CollectionInventory);

    IEnumerator Co_RefreshRemote()
    {
        yield return Wait.RealSeconds(RemoteDelaySeconds);
        RefreshPost();
        yield return _post;
    }

    /// <summary>Asked again while it asks, it answers for both.</summary>
    void RefreshPost()
    {
        if (_owner.IsActive && _post is not { HasEnded: false }) _post = _owner.Run(Co_RefreshPost());
    }

    IEnumerator Co_RefreshPost()
    {
        Task<bool?> asked = HasLetters();
        yield return asked;
        if (!asked.IsCompletedSuccessfully || asked.Result is not { } isWaiting) yield break;
        SetVisible(CampPinTarget.Post, isWaiting);
        if (isWaiting) RetentionTelemetry.ReportReward("mail", "inbox", "available", null, null, null, AuthRuntimeContext.Instance.FirebaseUid ?? "");
    }

    /// <summary>Null when nobody can say.</summary>
    static async Task<bool?> HasLetters()
    {
        if (AuthRuntimeContext.Instance.FirebaseUid is null) return null;
        try
        {
            StartupBadgeSummaryResponse summary = await BackendClients.Startup.GetBadgeSummaryAsync(new() { appVersion = Application.Version }, CancellationToken.None);
            if (summary.ok) return summary.mailHasClaimable;
        }
        catch (Exception problem) when (problem is BackendCallException or BackendApiException) { }
        try { return (await MailService.GetInboxAsync(forceRefresh: false)).Exists(static mail => !mail.claimed); }
        catch (Exception problem) when (problem is BackendCallException or BackendApiException) { return null; }
    }
}
