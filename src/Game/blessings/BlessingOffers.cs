/// <summary>
/// Decides which blessings may still be offered in this run. Only those that the hero owns are saved; which ones he has
/// lost or refused is forgotten when the game closes.
/// </summary>
public sealed class BlessingOffers
{
    /// <summary>With a lower rate, critical hits are hardly noticed.</summary>
    const float SeldomPercent = 10;

    /// <summary>Blessings that can be owned only once in a run, and already were.</summary>
    readonly HashSet<int> _acquiredOnce = [];

    /// <summary>Owned, lost or refused.</summary>
    readonly HashSet<int> _runExcluded = [];
    readonly HashSet<int> _pendingOnAltars = [];

    public void RegisterAltarPendingOffer(int blessItemId)
    {
        if (blessItemId > 0)
            _pendingOnAltars.Add(blessItemId);
    }

    public void UnregisterAltarPendingOffer(int blessItemId) => _pendingOnAltars.Remove(blessItemId);

    public void MarkBlessingAsRunExcluded(int blessItemId)
    {
        if (blessItemId > 0)
            _runExcluded.Add(blessItemId);
    }

    /// <summary>Does nothing for resonance stones from the karma shop, since runs never offer them.</summary>
    public void MarkBlessingAsRunExcludedIfApplicable(BlessInstance blessing)
    {
        if (!blessing.FromKarmaShopResonanceGrant)
            MarkBlessingAsRunExcluded(blessing.BaseData.itemID);
    }

    public void MarkAcquired(BlessInstance blessing)
    {
        MarkBlessingAsRunExcludedIfApplicable(blessing);
        if (!blessing.BaseData.canAppearMultipleTimes)
            _acquiredOnce.Add(blessing.BaseData.itemID);
    }

    /// <summary>The blessing was taken from the hero, and can be won again.</summary>
    public void UnmarkBlessingAsGloballyAcquired(int blessItemId) => _acquiredOnce.Remove(blessItemId);

    public bool IsBlessingExcludedForRun(int blessItemId) =>
        IsBlessingBlockedForRandomOffer(blessItemId, allowDiscardedFallback: false);

    /// <param name="allowDiscardedFallback">
    /// Also allows blessings that were lost or refused, for when nothing else is left.
    /// </param>
    public bool IsBlessingBlockedForRandomOffer(int blessItemId, bool allowDiscardedFallback) =>
        blessItemId < 1
        || RunContentPolicyRuntimeService.IsBlessDisabled(blessItemId)
        || WaitsForItsBoard(blessItemId)
        || _pendingOnAltars.Contains(blessItemId)
        || IsOwed(blessItemId)
        || IsBlessingOnCurrentBingoBoard(blessItemId)
        || _acquiredOnce.Contains(blessItemId)
        || !allowDiscardedFallback && _runExcluded.Contains(blessItemId);

    /// <summary>Whether altars and chests may draw it.</summary>
    /// <param name="isOpenToAll">
    /// Also allows blessings that aren't unlocked, except those that are won from bosses.
    /// </param>
    public bool MayBeDrawn(Bless blessing, bool allowDiscardedFallback, bool isOpenToAll = false)
    {
        if (KarmaManager.IsResonanceStoneBlessId(blessing.itemID))
            return false;
        if (blessing.itemID == KarmaManager.PurificationPotionBlessId)
            return false;
        bool needsUnlocking = !isOpenToAll || blessing.IsBossBlessing;
        if (needsUnlocking && !KarmaManager.IsBlessingUnlockedForSpawnStatic(blessing))
            return false;
        if (!allowDiscardedFallback && (IsInVain(blessing) || IsUselessToNewcomer(blessing)))
            return false;
        return !IsBlessingBlockedForRandomOffer(blessing.itemID, allowDiscardedFallback);
    }

    /// <summary>
    /// Whether the blessing could do nothing for the hero of the player, whatever that one does with what he has.
    /// </summary>
    public static bool IsInVain(Bless blessing)
    {
        PlayerType hero = GameManager.Instance.currentPlayerType;
        return blessing.needsCharge && !HeroRecords.ChargesSkill(hero)
            || blessing.needsSkill && !HeroRecords.HasSkill(hero)
            || !Has(hero, blessing.needs);
    }

    /// <summary>Whether a player in one of his first runs would have no use for the blessing.</summary>
    public static bool IsUselessToNewcomer(Bless blessing)
    {
        if (!FirstRuns.AreNow && !FirstRuns.AreNext)
            return false;
        bool lacksCriticals =
            blessing.needsCriticals && GameManager.Instance.ActivePlayer is { CriticalRate: < SeldomPercent };
        return lacksCriticals || blessing.isForLater;
    }

    /// <summary>
    /// Whether the player's hero has something of that kind, such as shots, by himself, by what he wears or by what he
    /// has won in this run.
    /// </summary>
    public static bool Has(PlayerType hero, BlessSourceTag kind) =>
        kind == BlessSourceTag.None
        || HeroRecords.Has(hero, kind)
        || Owns(kind)
        || kind == BlessSourceTag.Status && EquipmentManager.Instance.CausesConditions
        || kind == BlessSourceTag.Area
            && KarmaManager.Instance.Cards.Working<KarmaPositiveMeleeToAoEDamageEffect>().Any();

    public void Clear()
    {
        _acquiredOnce.Clear();
        _runExcluded.Clear();
        _pendingOnAltars.Clear();
    }

    /// <summary>Called when a run begins or is resumed, before its hero exists.</summary>
    public void RebuildRandomOfferStateFromRuntime()
    {
        Clear();
        foreach (BlessSaveData record in SaveLoadDataManager.Instance.Runtime.blessings)
            if (BlessSaveDataUtility.ToInstance(record) is { } blessing)
                MarkAcquired(blessing);
    }

    /// <summary>Whether a blessing brings the hero something of that kind.</summary>
    static bool Owns(BlessSourceTag kind) =>
        GameManager.Instance.ActivePlayer?.currentPlayerBlesses.MyArtifacts.Values.Any(owned =>
            owned.BaseData.sourceTags.HasFlag(kind) && owned.BaseData.needs != kind
        ) == true;

    /// <summary>The hero has won or bought it, and will lay it as soon as he can.</summary>
    static bool IsOwed(int blessItemId) =>
        KarmaManager.Instance.Blessings.Owes(blessItemId)
        || GameManager.Instance.CurrentRoom?.Records.OwesBlessing(blessItemId) == true;

    static bool IsBlessingOnCurrentBingoBoard(int blessItemId)
    {
        foreach (BlessInstance? blessing in BingoManager.Instance.GetCurrentBoardState())
            if (blessing?.BaseData.itemID == blessItemId)
                return true;
        return false;
    }

    /// <summary>
    /// The blessing was taken along from the camp, and hasn't been placed on the board of this run yet.
    /// </summary>
    static bool WaitsForItsBoard(int blessItemId)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.CurrentGameMode != GameModeType.Normal || !save.ActiveRun.runInProgress)
            return false;
        ProgressSave progress = save.Progress;
        return progress.pendingNormalRunCampBlessing is { } first
            && progress.pendingNormalRunCampBlessingBoardSize == save.Runtime.bingoSize
            && (
                first.itemId == blessItemId
                || progress.pendingNormalRunCampBlessingQueue.Exists(next => next.itemId == blessItemId)
            );
    }
}
