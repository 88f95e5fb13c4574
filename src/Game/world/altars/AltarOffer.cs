using System.Numerics;
using Engine;

/// <summary>
/// The one blessing that an altar offers. In a run it stays in the save from the moment it is drawn until it lies on
/// the board, so closing the game doesn't bring another one. The camp draws it anew each time, from a seed of its own.
/// </summary>
public sealed class AltarOffer(BlessingAltarController altar)
{
    const string Source = "altar_bless";

    /// <summary>The blessing was waiting to be offered in the camp.</summary>
    bool _isFromUnlocks;

    /// <summary>
    /// The blessing that no other altar offers now. It is given back only once: another altar may offer the same by
    /// then.
    /// </summary>
    int? _reservedItemId;

    public BlessInstance? Blessing { get; private set; }

    static BlessingOffers Offers => BlessManager.Instance.Offers;

    RoomController? Room => altar.Room;
    string ObjectKey
    {
        get
        {
            string key = RoomRngKeyUtility.BuildAltarObjectKey(Room?.roomData, new(altar.Object.Position, 0));
            return Room?.Records.KeyOfAltar(key) ?? key;
        }
    }

    /// <summary>Identifies the offer. The seeds of all that is drawn for it are made from this key.</summary>
    string EventKey =>
        BlessingAltarController.IsCamp
            ? FormattableString.Invariant($"camp|seed{CampSeed}|{Source}|{ObjectKey}")
            : RoomRngKeyUtility.BuildLootEventKey(
                Room?.roomData,
                Source,
                altar.Waves is { } waves
                    ? FormattableString.Invariant($"{ObjectKey}|waveOffer{waves.BlessingOfferRevision}")
                    : ObjectKey
            );

    int CampSeed
    {
        get
        {
            Vector2 place = altar.Object.Position;
            int x = (int)MathF.Round(place.X * 100),
                y = (int)MathF.Round(place.Y * 100);
            return unchecked(SaveLoadDataManager.Instance.Progress.campBlessSeed ^ x * 397 ^ y);
        }
    }

    /// <summary>
    /// Brings back the offer that this run has made here before; false when there was none. If that one was taken, the
    /// altar stays empty.
    /// </summary>
    public bool TryRestore()
    {
        if (BlessingAltarController.IsCamp || Room?.Records is not { } records)
            return false;
        string key = ObjectKey;
        if (!records.TryGetCommittedAltarBlessOffer(key, out AltarBlessOfferSave? saved))
            return TryRestoreOlder(records, key);
        if (saved.resolved)
            Clear();
        else if (
            saved.blessing is { itemId: > 0 } record
            && DataManager.Instance.ItemDB.GetItemByID(record.itemId) is Bless blessing
        )
            Restore(saved, record, blessing);
        else
        {
            Log.Warning(
                $"[AltarOffer] saved blessing missing; resolving invalid offer. objectKey={key} "
                    + $"itemId={saved.blessing?.itemId ?? 0}"
            );
            records.MarkCommittedAltarBlessOfferResolved(key, persistImmediately: true);
            Clear();
        }
        return true;
    }

    public void Draw()
    {
        // The blessing that was offered before may come again.
        Clear();
        int seed = BlessingAltarController.IsCamp
            ? CampSeed
            : RoomRngKeyUtility.CreateDeterministicRandom(EventKey).Next(0, int.MaxValue);
        if (altar.Determine(new SeededChance(seed), out BlessTag? onlyTag, out bool isFromUnlocks) is not { } drawn)
            return;
        BlessInstance blessing = Create(drawn);
        if (onlyTag is { } tag)
        {
            blessing.ForceSetTag(tag);
            // An altar that always gives the same blessing explains it only to a hero directly beside it.
            altar.proximityRange = 1;
        }
        HoldAndCommit(blessing, isFromUnlocks);
    }

    /// <summary>Ends the offer, so that other altars can have the same blessing.</summary>
    public void Clear()
    {
        Release();
        Blessing = null;
        _isFromUnlocks = false;
    }

    /// <summary>The hero has gone, or has chosen another blessing: this run doesn't offer the one here again.</summary>
    public void GiveUp()
    {
        if (Blessing is not { } left)
            return;
        Release();
        Offers.MarkBlessingAsRunExcluded(left.BaseData.itemID);
    }

    /// <summary>
    /// Returns what has to be done once the blessing lies on the board. The altar may be gone by then, so everything
    /// that this needs is read now. Until it is done, the offer stays in the save.
    /// </summary>
    public Action ToResolve(BlessInstance taken)
    {
        RoomRecords? records = Room?.Records;
        WaveModeManager? waves = altar.Waves;
        string key = ObjectKey;
        int itemId = taken.BaseData.itemID;
        bool isInCamp = BlessingAltarController.IsCamp,
            isFromUnlocks = _isFromUnlocks;
        return () =>
        {
            SaveLoadDataManager save = SaveLoadDataManager.Instance;
            bool isCounted = isInCamp && !TutorialManager.Instance.IsTutorialActive;
            if (isCounted)
                save.Progress.campTempleBlessingConsumedThisCycle = true;
            if (isFromUnlocks && BossBlessingCatalog.IsBossBlessing(itemId))
                save.CampPriorities.ConsumeOfBoss(itemId);
            else if (isFromUnlocks)
                save.CampPriorities.Consume(itemId);
            if (isCounted)
            {
                save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
                // The lessons of the camp go on to its gate, even when a curse has taken the blessing.
                CampGoals.Resume();
            }
            waves?.CompleteBlessingSelection(altar);
            if (!isInCamp)
                records?.MarkCommittedAltarBlessOfferResolved(key, persistImmediately: true);
        };
    }

    /// <summary>Older saves know only which blessing it was.</summary>
    bool TryRestoreOlder(RoomRecords records, string key)
    {
        if (
            !records.TryGetCommittedAltarBlessItemId(key, out int itemId)
            || DataManager.Instance.ItemDB.GetItemByID(itemId) is not Bless known
        )
            return false;
        HoldAndCommit(Create(known), isFromUnlocks: false);
        return true;
    }

    void Restore(AltarBlessOfferSave saved, BlessSaveData record, Bless known)
    {
        BlessInstance? whole =
            saved.stateVersion >= AltarBlessOfferSave.CurrentStateVersion && !string.IsNullOrEmpty(record.instanceId)
                ? BlessSaveDataUtility.ToInstance(record)
                : null;
        BlessInstance blessing = whole ?? Create(known);
        if (blessing.SourceOfferKey.Length == 0)
            blessing.SourceOfferKey = EventKey;
        if (whole is null)
            HoldAndCommit(blessing, saved.fromPendingUnlockPool);
        else
            Hold(blessing, saved.fromPendingUnlockPool);
    }

    /// <summary>The same offer always gives the same blessing, down to its tags.</summary>
    BlessInstance Create(Bless blessing)
    {
        string key = EventKey;
        string id = RoomRngKeyUtility.BuildDeterministicInstanceId(
            key,
            FormattableString.Invariant($"altar-{blessing.itemID}")
        );
        return new(blessing, RoomRngKeyUtility.CreateDeterministicRandom(key + "|tags"), id, tagsToActivate: 1)
        {
            SourceOfferKey = key,
        };
    }

    void Hold(BlessInstance blessing, bool isFromUnlocks)
    {
        Clear();
        blessing.FromBlessingAltarGrant = true;
        Blessing = blessing;
        _isFromUnlocks = isFromUnlocks;
        _reservedItemId = blessing.BaseData.itemID;
        Offers.RegisterAltarPendingOffer(blessing.BaseData.itemID);
    }

    void Release()
    {
        if (_reservedItemId is { } itemId)
            Offers.UnregisterAltarPendingOffer(itemId);
        _reservedItemId = null;
    }

    void HoldAndCommit(BlessInstance blessing, bool isFromUnlocks)
    {
        Hold(blessing, isFromUnlocks);
        if (!BlessingAltarController.IsCamp)
            Room?.Records.SetCommittedAltarBlessOffer(
                ObjectKey,
                BlessSaveDataUtility.FromInstance(blessing),
                isFromUnlocks,
                persistImmediately: true
            );
    }
}
