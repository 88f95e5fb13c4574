using System.Diagnostics.CodeAnalysis;

namespace OutGame.Analytics;

/// <summary>Decides of which accounts events are told, and for how long.</summary>
public sealed partial class RetentionTelemetryCore
{
    readonly Dictionary<string, int> _ownerSeqByUid = [];
    readonly Dictionary<string, long> _anchorByUid = [];
    readonly Dictionary<string, RtOp> _opsByKey = [];
    readonly List<string> _opKeyOrder = [];

    /// <summary>Grows with each account that comes and each that goes.</summary>
    public int OwnerSeq { get; private set; }

    public string? OwnerUid { get; private set; }

    [MemberNotNullWhen(true, nameof(OwnerUid))]
    public bool IsOwnerBound => !string.IsNullOrEmpty(OwnerUid);

    /// <summary>One of <see cref="RtCohortBasis"/>: from when on the four days count.</summary>
    public string CohortBasis { get; private set; } = RtCohortBasis.Unresolved;

    public long CohortAnchorMs { get; private set; }

    [MemberNotNullWhen(true, nameof(OwnerUid))]
    public bool IsDetailWindowOpen => IsOwnerBound && IsWindowOpenAt(CohortAnchorMs);

    public int RegisteredOpKeyCount => _opsByKey.Count;

    /// <summary>False when this account is bound already.</summary>
    public bool BindOwner(string uid, long? accountCreatedMs)
    {
        EnsureSession();
        if (uid == OwnerUid)
            return false;
        if (IsOwnerBound)
            EmitVisit(RtVisitPhase.OwnerCleared);
        OwnerUid = uid;
        _ownerSeqByUid[uid] = ++OwnerSeq;
        ForgetOwnerState();
        long now = _utcNowMs();
        if (accountCreatedMs is { } created && IsWindowOpenAt(created))
        {
            CohortBasis = RtCohortBasis.AccountCreated;
            CohortAnchorMs = created;
        }
        else
        {
            if (!_store.TryGetAnchorMs(uid, out long anchor) || anchor < 1)
            {
                anchor = now;
                _store.SetAnchorMs(uid, anchor);
            }
            CohortBasis = RtCohortBasis.InstrumentationStart;
            CohortAnchorMs = anchor;
        }
        _anchorByUid[uid] = CohortAnchorMs;
        _store.SetInstallWindowHint(IsDetailWindowOpen);
        EmitVisit(RtVisitPhase.OwnerBound);
        return true;
    }

    /// <summary>False when no account was bound.</summary>
    public bool ClearOwner()
    {
        EnsureSession();
        if (!IsOwnerBound)
            return false;
        EmitVisit(RtVisitPhase.OwnerCleared);
        OwnerUid = null;
        OwnerSeq++;
        CohortBasis = RtCohortBasis.Unresolved;
        CohortAnchorMs = 0;
        ForgetOwnerState();
        return true;
    }

    public int ResolveOwnerSeqForUid(string? uid) =>
        string.IsNullOrEmpty(uid) || uid == OwnerUid
            ? OwnerSeq
            : _ownerSeqByUid.GetValueOrDefault(uid, UnboundOwnerSeq);

    /// <summary>The number of an account that was bound before. False for any other.</summary>
    public bool TryGetOwnerSeq(string? uid, out int ownerSeq) => _ownerSeqByUid.TryGetValue(uid ?? "", out ownerSeq);

    /// <summary>Keeps an action for an answer that knows only its key. Only the newest are kept.</summary>
    public void RegisterOpKey(string key, RtOp op)
    {
        if (!_opsByKey.ContainsKey(key))
            _opKeyOrder.Add(key);
        _opsByKey[key] = op;
        if (_opsByKey.Count <= MaxRegisteredOpKeys)
            return;
        _opsByKey.Remove(_opKeyOrder[0]);
        _opKeyOrder.RemoveAt(0);
    }

    public bool TryTakeOpByKey(string key, [NotNullWhen(true)] out RtOp? op)
    {
        if (!_opsByKey.Remove(key, out op))
            return false;
        _opKeyOrder.Remove(key);
        return true;
    }

    static string OwnerScopedKey(string key, int ownerSeq) => $"o{ownerSeq}|{key}";

    bool IsWindowOpenAt(long anchorMs) => anchorMs >= 1 && _utcNowMs() - anchorMs is >= 0 and < DetailWindowMs;

    bool IsCollectionAllowed(string eventName, bool isFrozen, string? ownerUid)
    {
        // Before anybody is signed in, only visits and waits are told, and only when the device's last player was new.
        if (string.IsNullOrEmpty(ownerUid))
            return eventName is RtEvent.Visit or RtEvent.Wait && _store.GetInstallWindowHint(defaultValue: true);
        return isFrozen
            ? _anchorByUid.TryGetValue(ownerUid, out long anchor) && IsWindowOpenAt(anchor)
            : IsDetailWindowOpen;
    }

    void ForgetOwnerState()
    {
        _lastLoadout.Clear();
        _campLoggedThisVisit = false;
        _playLoggedThisVisit = false;
    }
}
