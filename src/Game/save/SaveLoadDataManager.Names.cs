/*
 * Gives the rest of the game one flat set of calls on the save manager and hands nearly all the
 * work to smaller helpers such as Checkpoints, Live, Camp, Wallet and BestFloors. Some helpers are
 * reached through the manager, others are static and receive the manager, or just its Server part,
 * as an argument. A save flag is passed along, so the helper and not the forwarding method decides
 * when to write. The exceptions with steps of their own are the cloud merge, which must parse and
 * merge before it replaces anything, and the return to the prison. Arguments are mostly passed on
 * unchecked, null included.
 */
using OutGame.Backend;

/// <summary>
/// The names by which other subjects call what stands in the small classes. Some of them are only for others who build
/// on this game.
/// </summary>
public partial class SaveLoadDataManager
{
    /// <inheritdoc cref="GameSaveWriter.Saved"/>
    public event Action<GameSaveData>? OnLocalSaved
    {
        // Subscribers are kept by the writer and not here, so they stay only as long as this
        // _writer does. Putting another writer in its place would silently lose them.
        add => _writer.Saved += value;
        remove => _writer.Saved -= value;
    }

    /// <summary>
    /// Despite its name it checks and creates nothing here. The caller gets exactly what Local
    /// gives.
    /// </summary>
    public LocalData EnsureLocalData() => Local;

    public RunRuntime EnsureRuntime() => Runtime;

    /// <summary>There is one hero, so the index changes nothing.</summary>
    public PlayerRuntime GetPlayerRuntime(PlayerIndex index) => Runtime.player1;

    // A run and its checkpoints.

    public string LocalOwnerUid => Local.lastKnownFirebaseUid;

    /// <summary>Also true for a save that belongs to nobody yet.</summary>
    public bool IsLocalOwnedBy(string? uid) => LocalOwnerUid.Length == 0 || LocalOwnerUid == uid;

    /// <summary>
    /// The answer comes straight from Identity.Ensure, whereas the campaign counterpart below
    /// returns nothing, so only a normal run can be refused through a return value.
    /// </summary>
    public bool EnsureClientRunSessionForNormalRun(int selectedCharacterType, string reason) =>
        Identity.Ensure(selectedCharacterType, reason);

    public void PrepareClientRunSessionForCampaignEntry(CampaignStageRoute route, int selectedCharacterType) =>
        Identity.Prepare(route, selectedCharacterType);

    public void BeginRun() => Identity.Begin();

    /// <summary>Puts the save back to the prison, without a run. The live run keeps everything but its karma.</summary>
    public void ClearProgressOnly()
    {
        // Only the mode, the stage and its index are set here. Everything else about the run is
        // left to ForgetRun, which is told to drop the karma and that the call doesn't come from
        // the karma shop.
        Progress.gameMode = GameModeType.Normal;
        Progress.currentStage = StageType.Prison;
        Progress.currentStageIndex = 0;
        Live.ForgetRun(keepKarma: false, isFromKarmaShop: false);
    }

    public void OpenRunSessionReportBufferIfNeeded(string reason) => Identity.OpenReport(reason);

    public bool ShouldPersistRunSnapshot() => Checkpoints.CanRunBeContinued;

    public void SaveRuntimeCheckpointAtGateway(bool immediate) => Checkpoints.SaveAtGateway(immediate);

    public void CapturePersistedActiveRunSnapshotPublic() => Checkpoints.Capture();

    /// <summary>
    /// Needed whenever another save takes the place of the current one. LoadGame calls it before it
    /// sets the save it has read; otherwise the kept copy of the old run could end up in the new
    /// save.
    /// </summary>
    public void InvalidatePersistedActiveRunSnapshot() => Checkpoints.Forget();

    /// <summary>Merges the server's copy with the save of this device: see <see cref="SaveMerge"/>.</summary>
    /// <returns>False for a text that holds no save. Then nothing has changed.</returns>
    /// <exception cref="WireJsonException">The text can't be read. Nothing has changed either.</exception>
    public bool OverwriteFromCloudJson(string? json, bool saveToDisk, bool preservePendingLimitedPackageNormalRunEnd)
    {
        // Null, empty and blank text is turned away before the current save is even looked at.
        if (string.IsNullOrWhiteSpace(json))
            return false;
        // This one object serves twice: as the base for reading the server's text and as the
        // device's side of the merge. It has to be taken before Replace, while the device's own
        // state is still in place.
        GameSaveData here = Checkpoints.ToKeep();
        // A null result leaves the method here, and an exception from Read leaves it too, both
        // ahead of Replace. That order is what keeps the promise that nothing has changed.
        if (SaveMerge.Read(Text, json, here) is not { } there)
            return false;
        // The device's save goes first and the server's second. Both have the same type, so the
        // compiler wouldn't notice if they were swapped, and the merge would take each for the
        // other.
        Replace(MergeIncomingSnapshotWithAuthorityGuard(here, there, preservePendingLimitedPackageNormalRunEnd));
        // Comes after Replace so that the merged save is what gets written. With false the merge
        // lives only in memory until something else saves.
        if (saveToDisk)
            SaveGame();
        return true;
    }

    /// <inheritdoc cref="SaveMerge.IntoThere"/>
    public static GameSaveData MergeIncomingSnapshotWithAuthorityGuard(
        GameSaveData current,
        GameSaveData incoming,
        bool preservePendingLimitedPackageNormalRunEnd
    ) => new SaveMerge(current, incoming).IntoThere(preservePendingLimitedPackageNormalRunEnd);

    /// <summary>Always true.</summary>
    public bool RefreshPersistedActiveRunServerSessionSnapshot(string reason)
    {
        // The return value says nothing about how this went. A failure could reach the caller only
        // as an exception.
        Checkpoints.KeepSession(reason);
        return true;
    }

    /// <summary>Keeps what the run owes and was promised. The reason changes nothing.</summary>
    public void SyncPersistedActiveRunRuntimeState(string reason) => Checkpoints.KeepPromises();

    public long AllocatePickupSpawnSeqForActiveRun() => Checkpoints.NumberPickup();

    public void RecordStageBossDefeated() => Checkpoints.KeepBossDefeat();

    public void SetCampaignObjectivePlayerHitCount(int hitCount, bool saveToDisk) =>
        Checkpoints.KeepHits(hitCount, saveToDisk);

    /// <summary>Copies the live run into the save. Writes no file.</summary>
    public void CommitRuntimeIntoSave() => Live.Commit();

    /// <summary>
    /// The opposite direction of CommitRuntimeIntoSave. MarkInitialized calls it after
    /// ValidateAfterLoad, so the live run is filled from a save that has already been through
    /// validation.
    /// </summary>
    public void LoadSaveIntoRuntime() => Live.Load();

    /// <summary>
    /// Three whole numbers, four flags and two karma values stand side by side, so a swap within a
    /// group still compiles. For example (0, 3, 10, true, true, true, true, 0, 0) means no gold,
    /// three keys, ten pickaxes, everything cleared and no karma.
    /// </summary>
    public void InitRuntimeDefaults(
        int gold,
        int keys,
        int pickaxes,
        bool clearStacks,
        bool resetBless,
        bool resetBingo,
        bool resetVitals,
        float karmaPoints,
        float karmaGaugePoints
    ) =>
        Live.Begin(
            gold,
            keys,
            pickaxes,
            clearStacks,
            resetBless,
            resetBingo,
            resetVitals,
            karmaPoints,
            karmaGaugePoints
        );

    /// <param name="karmaShopHubZeroRunCurrency">
    /// For the way back into the karma shop, where the hero hasn't even the usual keys and pickaxes.
    /// </param>
    public void ResetRunProgress(bool saveNow, int startFloor, bool keepKarma, bool karmaShopHubZeroRunCurrency) =>
        Live.StartOver(saveNow, startFloor, keepKarma, karmaShopHubZeroRunCurrency);

    /// <summary>After the save's gold, keys and pickaxes were changed directly.</summary>
    public void SyncRuntimeRunCurrencyFromActiveRun() => Live.TakeChangedCurrencies();

    public void ClearAcquiredKarmaCards() => Live.ForgetKarmaCards();

    public void AddConsumableMaxHpBonusPercent(float percent) => EatenHealth.Add(percent);

    public void ReapplyConsumableMaxHpBonus(Player player) => EatenHealth.ApplyTo(player);

    public void AccumulateAndClearRuntimePlayTime() => PlayTime.FoldRun(this);

    /// <summary>
    /// Works on the save it is handed and not on the manager's current one. That is why it can be
    /// static and also serve a save that isn't in place yet.
    /// </summary>
    public static void EnsureAnalyticsCumulativePlayTimeInitialized(GameSaveData data) => PlayTime.EnsureCounted(data);

    /// <summary>The room of the floor that is played, when something of it is kept.</summary>
    public RoomMinimalSave? TryGetCurrentFloorRoomSave() => Checkpoints.FindRoom();

    // The camp, its blessings and its board.

    public bool ShouldPersistHubPreparation() => Camp.IsHere;

    /// <summary>Includes the hero's blessings, whatever the parameter says.</summary>
    public void CommitHubPreparationIntoSave(bool includeBlessings) => Camp.Commit();

    public void PersistHubPreparationNow() => Camp.Save();

    /// <inheritdoc cref="CommitHubPreparationIntoSave"/>
    public HubPreparationSnapshot CreateHubPreparationSnapshot(bool includeBlessings) => Camp.Capture();

    public HubPreparationSnapshot CreateSavedHubPreparationSnapshot() => Camp.ToSnapshot();

    public void RestoreHubPreparationSnapshot(HubPreparationSnapshot? snapshot) => Camp.Restore(snapshot);

    public void OverlayCampHubTempleCycleFromPersist() => Camp.Board.LoadTempleCycle();

    public void MarkCampCurseRevealShown() => Camp.Board.MarkCurseRevealShown();

    /// <summary>
    /// The board goes into the given record, which need not be the player of the current save.
    /// </summary>
    public void OverlayCampHubBingoPlacementPersist(PlayerSave target) => Camp.Board.LoadInto(target);

    public void SyncBlessingsFromPlayer(Player player) => Blessings.KeepOf(player);

    /// <summary>
    /// The board comes from the save passed in, not from CurrentGameData. Null is handed on as it
    /// is, so LoadBoard has to deal with it.
    /// </summary>
    public void RestoreRuntimeBingoStateFromSnapshot(GameSaveData? snapshot) => Blessings.LoadBoard(snapshot);

    // What the server told of the account.

    public void ApplyWalletServerCache(
        int? starGem,
        int? crystalStones,
        int? starSeed,
        int? grindstone,
        int? phantasmStone,
        bool save
    ) => Wallet.Set(starGem, crystalStones, starSeed, grindstone, phantasmStone, save);

    /// <summary>Gives the new count, or -1 when there is not enough.</summary>
    public int ApplyConsumablePersistentLocalDelta(string fieldName, int delta) =>
        Wallet.Change(fieldName, delta) ?? -1;

    public int ApplyEventCoinLocalBalance(int eventCoin, bool save) => Wallet.SetEventCoin(eventCoin, save);

    public void ApplyPersistentAuthoritySnapshot(
        BackendCompatibilityDtos.PersistentAuthorityStateDto snapshot,
        bool save
    ) => KarmaShopRecords.Keep(this, snapshot, save);

    /// <summary>
    /// The last two arguments change places on the way: Apply takes skinTicket before save.
    /// </summary>
    public void ApplyCharacterAuthoritySnapshot(
        BackendCompatibilityDtos.CharacterFragmentSnapshotDto? fragments,
        List<BackendCompatibilityDtos.CharacterProgressDto>? heroes,
        bool save,
        int? skinTicket
    ) => HeroSnapshot.Apply(this, fragments, heroes, skinTicket, save);

    /// <summary>
    /// Either list may be null and is passed on like that, so a change to Take must keep coping
    /// with one list missing.
    /// </summary>
    public void ApplyBlessUnlockSnapshot(List<int>? unlockedIds, List<int>? discoveredIds, bool save) =>
        Discoveries.Take(unlockedIds, discoveredIds, save);

    public void ApplyEquipmentServerCache(List<EquipmentSaveData>? equipment, bool save) =>
        Belongings.SetEquipment(equipment, save);

    public void ApplyStoneServerCache(List<StoneSaveData>? stones, bool save) => Belongings.SetStones(stones, save);

    /// <summary>
    /// The count comes before the target, here and in the pickup event below. Both are plain ints,
    /// so a swap would go unnoticed.
    /// </summary>
    public void ApplyEquipmentGachaPityServerCache(int pityCount, int pityTarget, bool save) =>
        Belongings.SetSureSummon(pityCount, pityTarget, save);

    public void ApplyEquipmentGachaPickupEventServerCache(int eventCount, int eventTarget, bool save) =>
        Belongings.SetPickupEvent(eventCount, eventTarget, save);

    public void ApplyEquipmentPaidRollLifetimeCountServerCache(int lifetimeCount, bool save) =>
        Belongings.SetPaidSummons(lifetimeCount, save);

    /// <summary>
    /// Null is turned into a fresh default record, so Keep doesn't receive null. It also means that
    /// passing null isn't the same as not calling: Keep still runs, with the default record.
    /// </summary>
    public void ApplyAchievementServerCache(AchievementSaveData? state, bool save) =>
        AchievementRecords.Keep(this, state ?? AchievementSaveData.CreateDefault("default"), save);

    public DailyGiftSeasonSave? GetDailyGiftStateForSeason(string? seasonId) => GiftRecords.Find(this, seasonId);

    public void ApplyDailyGiftServerCache(
        string? seasonId,
        int currentDay,
        string? lastClaimDate,
        List<int>? claimedIndices,
        bool save
    ) => GiftRecords.Keep(this, seasonId, currentDay, lastClaimDate, claimedIndices, save);

    public void ApplyDailyQuestServerCache(
        string? currentDate,
        List<string>? selectedQuestIds,
        IReadOnlyDictionary<string, int>? questProgress,
        List<string>? claimedQuestIds,
        bool milestoneClaimed,
        bool save
    ) => QuestRecords.Keep(this, currentDate, selectedQuestIds, questProgress, claimedQuestIds, milestoneClaimed, save);

    public void ApplyBattlePassServerCache(List<BattlePassListEntrySave>? passes, bool save) =>
        PassRecords.Keep(this, passes, save);

    public bool IsShineCrystalFirstPurchaseTierAlreadyGranted(string? productId) => GemPacks.WasBonusGiven(productId);

    public void MarkShineCrystalFirstPurchaseTierGranted(string? productId, bool save) =>
        GemPacks.MarkBonusGiven(productId, save);

    /// <summary>
    /// Only answers the question and fetches nothing. A caller that does ask the server brings the
    /// response back through ApplyShineCrystalFirstPurchaseTierStateFromServerResponse.
    /// </summary>
    public bool ShouldFetchShineCrystalFirstPurchaseStateFromNetwork(TimeSpan minimumInterval) =>
        GemPacks.ShouldAskServer(minimumInterval);

    public void ApplyShineCrystalFirstPurchaseTierStateFromServerResponse(
        IapShineCrystalTierFirstPurchaseStateResponse? response,
        bool setSyncTimestamp,
        bool save
    ) => GemPacks.Take(response, setSyncTimestamp, save);

    // Records.

    public CharacterProgressSave GetCharacterProgress(PlayerType type) => HeroRecords.ProgressOf(Server, type);

    public int GetFragmentCount(PlayerType type) => HeroRecords.FragmentsOf(Server, type);

    /// <summary>
    /// Gets the whole manager, while the two lookups above get only its Server part.
    /// </summary>
    public bool MergeHeroDictionaryCompletedIds(IEnumerable<string> ids) => HeroRecords.AddCompleted(this, ids);

    public static bool IsValidPlayerType(PlayerType type) => HeroRecords.IsHero(type);

    public PlayerType GetSavedPlayerType() => ChosenHero.Type;

    public void ApplySelectedPlayerType(PlayerType type) => ChosenHero.Choose(type);

    public int GetLocalSelectedSkinIndex(PlayerType type) => ChosenHero.SkinOf(type);

    public void SetLocalSelectedSkinIndex(PlayerType type, int skin) => ChosenHero.Dress(type, skin);

    /// <summary>
    /// Nothing is passed in, so the floor can only come from the run as it stands. Call this before
    /// ClearProgressOnly or ResetRunProgress, which put that progress back.
    /// </summary>
    public void RecordBestSurviveFloorFromCurrentRunProgress() => BestFloors.RecordRun();

    /// <summary>
    /// Floors are counted from 1 here, so the third floor is 3 and not 2. Without a key, null is
    /// passed on.
    /// </summary>
    public int GetLocalBestSurviveFloor1Based(StageType stageType, int? key = null) => BestFloors.Of(stageType, key);

    public void RecordChallengeBestFloor(int challengeLevel, int floor1Based) =>
        BestFloors.RecordChallenge(challengeLevel, floor1Based);

    public int GetChallengeBestFloor(int challengeLevel) => BestFloors.OfChallenge(challengeLevel);

    /// <summary>
    /// One floor number stands for all the claimed rewards up to it, so there is no list of single
    /// claims to keep in step.
    /// </summary>
    public int GetClassicCheckpointClaimedThrough(int challengeLevel) => BestFloors.PaidThrough(challengeLevel);

    public bool HasRemainingClassicCheckpointRewards(int challengeLevel) => BestFloors.HasUnpaid(challengeLevel);

    public void ApplyClassicCheckpointClaimedThrough(int challengeLevel, int floor) =>
        BestFloors.SetPaidThrough(challengeLevel, floor);

    /// <summary>
    /// The time is in milliseconds: a clear in a minute and a half is 90000.
    /// </summary>
    public bool TryRecordBorderBlockadeBestScore(
        string? eventId,
        BorderBlockadeDifficulty difficulty,
        long score,
        int clearTimeMilliseconds
    ) => Raids.Record(eventId, difficulty, score, clearTimeMilliseconds);

    /// <summary>
    /// A leaderboard score arrives without difficulty or clear time, so it takes its own way
    /// through RecordShown and not through Record.
    /// </summary>
    public void CacheBorderBlockadeLeaderboardBestScore(string? eventId, long score) =>
        Raids.RecordShown(eventId, score);

    // What the player was shown.

    public bool IsTutorialCleared() => TutorialManager.IsTaught(Server.tutorialDone);

    /// <summary>
    /// The stored flag passes through IsTaught, which can also say yes in a game without lessons.
    /// So true here doesn't prove that the flag is set in the save.
    /// </summary>
    public bool IsCampTutorialDone => TutorialManager.IsTaught(Server.campTutorialDone);
    /// <summary>
    /// The bare flag, on purpose without IsTaught, because IsDeathTutorialDone branches on it.
    /// Started but not done gives false there even in a game without lessons, while not started
    /// leaves the answer to IsTaught. Through IsTaught, a game without lessons would count as
    /// started and then wait for a lesson that isn't played.
    /// </summary>
    public bool IsDeathTutorialStarted => Server.deathTutorialStarted;

    /// <summary>Once the lesson has begun, it has to be played to its end, even in a game without lessons.</summary>
    public bool IsDeathTutorialDone =>
        IsDeathTutorialStarted ? Server.deathTutorialDone : TutorialManager.IsTaught(Server.deathTutorialDone);

    public bool IsCampWakeUpTutorialDone => TutorialManager.IsTaught(Server.campWakeUpTutorialDone);
    public bool IsAstraContentUnlockTutorialDone => TutorialManager.IsTaught(Server.astraContentUnlockTutorialDone);
    public bool IsKarmaTutorialDone => TutorialManager.IsTaught(Server.karmaTutorialDone);
    public bool IsHeroPickUpTutorialDone => TutorialManager.IsTaught(Server.heroPickUpTutorialDone);
    public bool IsEpicEquipLimitedPackageEligible => Server.epicEquipLimitedPackageEligible;
    public int DeathCount => Server.deathCount;
    public bool IsCampBonfireInteractCompleted => FirstCamp.IsBonfireKnown;
    public bool IsDailyAttendanceCampIconUnlocked => Local.dailyAttendanceCampIconUnlocked;

    public void MarkCampBonfireInteractCompleted() => FirstCamp.MarkBonfireUsed();

    public bool UnlockDailyAttendanceCampIcon(bool save) => FirstCamp.OpenDailyGifts(save);

    public string StageGuideAccountScopeUid => Guides.Owner;

    public StageGuideOutcome GetStageGuideOutcome(string? guideId) => Guides.Of(guideId);

    /// <summary>
    /// The expected owner travels with the outcome. A caller can read it from
    /// StageGuideAccountScopeUid when the guide is shown and pass it here later.
    /// </summary>
    public bool RecordStageGuideOutcome(string? guideId, StageGuideOutcome outcome, string? expectedOwnerUid) =>
        Guides.Record(guideId, outcome, expectedOwnerUid);

    /// <summary>
    /// Marks without naming an item, so there is no id to list. Ask HasPendingEquipmentInventoryPin
    /// whether something is marked, and don't go by the length of the id list.
    /// </summary>
    public void MarkPendingEquipmentInventoryPin() => NewEquipment.Mark();

    public void MarkPendingEquipmentInventoryPins(IEnumerable<string>? ids) =>
        NewEquipment.Mark(ids, alsoUnnamed: true);

    public bool HasPendingEquipmentInventoryPin() => NewEquipment.HasAny;

    public List<string> GetPendingEquipmentInventoryInstanceIds() => NewEquipment.Ids;

    public void ClearPendingEquipmentInventoryPin() => NewEquipment.Clear();

    public void MarkPendingStoneInventoryPins(IEnumerable<string>? ids) => NewStones.Mark(ids, alsoUnnamed: true);

    public bool HasPendingStoneInventoryPin() => NewStones.HasAny;

    public List<string> GetPendingStoneInventoryInstanceIds() => NewStones.Ids;

    public void ClearPendingStoneInventoryPin() => NewStones.Clear();

    /// <summary>
    /// Unlike the inventory pins for equipment and stones, this doesn't ask for unnamed items, so
    /// the default of Mark applies.
    /// </summary>
    public void MarkPendingEquipmentMergePins(IEnumerable<string>? ids) => EquipmentToMerge.Mark(ids);

    public List<string> GetPendingEquipmentMergeInstanceIds() => EquipmentToMerge.Ids;

    public void ClearPendingEquipmentMergePins() => EquipmentToMerge.Clear();

    /// <summary>
    /// Items of the collection are marked without ids and there is no id list for them: the pin is
    /// either there or not.
    /// </summary>
    public void MarkPendingCollectionInventoryPin() => NewItems.Mark();

    public bool HasPendingCollectionInventoryPin() => NewItems.HasAny;

    public void ClearPendingCollectionInventoryPin() => NewItems.Clear();

    /// <summary>
    /// Asking and acknowledging pack the three states with the same SeenDungeons.Of, so they
    /// compare like with like. Keep the order of the flags the same in both, since swapped bools
    /// still compile.
    /// </summary>
    public bool HasPendingSpecialDungeonUnlockPin(
        bool classicUnlocked,
        bool goldenGhoulUnlocked,
        bool stardustUnlocked
    ) => SeenDungeons.HasNew(SeenDungeons.Of(classicUnlocked, goldenGhoulUnlocked, stardustUnlocked));

    public void AcknowledgeSpecialDungeonUnlockStates(
        bool classicUnlocked,
        bool goldenGhoulUnlocked,
        bool stardustUnlocked
    ) => SeenDungeons.See(SeenDungeons.Of(classicUnlocked, goldenGhoulUnlocked, stardustUnlocked));

    /// <summary>
    /// Asking leaves the banner new. Only AcknowledgePickupBanner below marks it as seen.
    /// </summary>
    public bool IsPickupBannerNew(DimensionBannerData banner) => SeenBanners.IsNew(banner);

    public bool AcknowledgePickupBanner(DimensionBannerData banner) => SeenBanners.See(banner);

    // The language.

    public static void ApplyPreferredLocaleFromPlayerPrefEarly() => PreferredLanguage.ApplyStored();

    /// <summary>
    /// Static like the call above, so a language can be chosen before there is a manager. A null
    /// code is handed on to Choose.
    /// </summary>
    public static void TrySetSelectedLocaleByCode(string? code) => PreferredLanguage.Choose(code);
}
