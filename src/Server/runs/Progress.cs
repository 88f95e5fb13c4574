namespace Server;

/// <summary>What the player has reached, as a device asks for it that has lost its save or is another one.</summary>
static class Progress
{
    [Function("saveGetSnapshot")]
    static SaveSnapshotResponse GetSnapshot(Account account)
    {
        Journey journey = Journey.Of(account);
        SpecialModes modes = account.Get<SpecialModes>();
        AstraUpgrades upgrades = account.Get<AstraUpgrades>();
        SaveCopy copy = account.Get<SaveCopy>();
        var answer = new SaveSnapshotResponse
        {
            json = KeptCopies.TextFor(account, account.AskingSave),
            etag = journey.Tag,
            updatedAtUtc = copy.packed.Length > 0 ? copy.madeAt : account.NowText,
            initialized = true,
            hasRestorableState = copy.packed.Length > 0 || Footprints.Of(account).Count > 0,
            serverFields = new()
            {
                tutorialFlags = account.Get<SaveSnapshotTutorialFlags>(),
                bestSurviveFloorsByStage = journey.bestFloors,
                hasBestSurviveFloorsByStage = true,
                runStats = new()
                {
                    deathCount = journey.deathCount,
                    clearCount = journey.clearCount,
                    chapterClearCount = journey.chapterClearCount,
                    highestChapterCleared = journey.highestChapterCleared,
                },
                highestNormalStageCleared = Campaign.HighestNormal(account),
                hasHighestNormalStageCleared = true,
                campaignProgress = Campaign.Of(account),
                hasCampaignProgress = true,
                hasServerProgress = true,
                astraAttackLevel = upgrades.attack,
                astraHpLevel = upgrades.health,
                hasAstraLevels = true,
                astraAcknowledgedMilestoneTotalLevel = modes.astraAcknowledgedMilestoneTotalLevel,
                hasAstraAcknowledgedMilestoneTotalLevel = true,
                epicEquipLimitedPackageEligible = modes.epicEquipLimitedPackageEligible,
                hasEpicEquipLimitedPackageEligible = true,
            },
        };
        ModeProgress.Tell(account, answer.serverFields);
        return answer;
    }

    /// <summary>The server knows it from the clears. Only a developer's device knows better.</summary>
    [Function("saveMergeHighestNormalStageCleared")]
    static MergeHighestNormalStageClearedResponse MergeHighest(
        Account account,
        MergeHighestNormalStageClearedRequest asked
    )
    {
        if (asked.devCheatSetAuthority)
        {
            if (!account.IsDeveloper)
                throw new RefusedException("PERMISSION_DENIED", "This account is no developer's.");
            Campaign.SetHighestNormal(account, asked.highestNormalStageCleared);
            Journey.Of(account).version++;
        }
        return new()
        {
            ok = true,
            highestNormalStageCleared = Campaign.HighestNormal(account),
            etag = Journey.Of(account).Tag,
            campaignProgress = Campaign.Of(account),
        };
    }

    /// <summary>
    /// What was seen is the device's to say. How far the account came is not: that follows from what it has cleared.
    /// </summary>
    [Function("saveMergeServerProgress")]
    static MergeServerProgressResponse Merge(Account account, MergeServerProgressRequest asked)
    {
        SpecialModes modes = account.Get<SpecialModes>();
        modes.astraAcknowledgedMilestoneTotalLevel = Math.Max(
            modes.astraAcknowledgedMilestoneTotalLevel,
            asked.astraAcknowledgedMilestoneTotalLevel
        );
        modes.epicEquipLimitedPackageEligible |= asked.epicEquipLimitedPackageEligible;
        foreach (
            SaveSnapshotChallengeBestFloorEntry told in asked.challengeBestFloors.Where(told =>
                told.challengeLevel is >= 1 and <= ChallengeRules.Levels
            )
        )
        {
            SaveSnapshotChallengeBestFloorEntry? best = modes.challengeBestFloors.Find(one =>
                one.challengeLevel == told.challengeLevel
            );
            if (best is null)
                modes.challengeBestFloors.Add(best = new() { challengeLevel = told.challengeLevel });
            best.bestFloor1Based = Math.Clamp(told.bestFloor1Based, best.bestFloor1Based, ChallengeRules.Floors);
        }
        return new() { ok = true, etag = Journey.Of(account).Tag };
    }

    /// <summary>Told again, it is known.</summary>
    [Function("gameRunSubmitClientSessionReport", KnowsRepeats = true)]
    static RunSubmitSessionReportResponse Report(Account account, RunSubmitSessionReportRequest asked)
    {
        if (asked.runId.Length is 0 or > Runs.LongestId)
            throw new RefusedException("INVALID_ARGUMENT", "A report needs the name of its run.");
        RunReports told = account.Get<RunReports>();
        if (told.Find(asked) is { } first)
        {
            first.idempotent = true;
            return TellAgain(account, first);
        }
        int shells = EventShells.Count(account, asked.eventShellDropTotal);
        return TellAgain(
            account,
            told.Add(
                new()
                {
                    ok = true,
                    runId = asked.runId,
                    reportSeq = asked.reportSeq,
                    shellAppliedAmount = shells,
                    shellClampedAmount = Math.Max(0, asked.eventShellDropTotal - shells),
                    questAppliedCount = DailyQuests.Count(account, asked.questDeltas),
                    blessDiscoveredAppliedCount = Blessings.Discover(account, asked.blessDiscoveredIds),
                    achievementAppliedCount = Achievements.Raise(
                        account,
                        asked.achievementEntries.Select(static one => new AchievementProgressEntryFb
                        {
                            triggerType = one.triggerType,
                            progress = (int)Math.Clamp(one.progress, 0, int.MaxValue),
                        })
                    ),
                }
            )
        );
    }

    /// <summary>He may have spent or found others since then.</summary>
    static RunSubmitSessionReportResponse TellAgain(Account account, RunSubmitSessionReportResponse first)
    {
        EventShellStatusResponse shells = EventShells.Tell<EventShellStatusResponse>(account);
        first.eventCoin = shells.eventCoin;
        first.shellDailyDropCount = shells.dailyDropCount;
        first.shellDailyDropCap = shells.dailyDropCap;
        return first;
    }
}

/// <summary>
/// The last answers to reports. Special modes name their runs themselves, so anybody can invent some: what they bring
/// is limited by the day, and what they leave is limited here.
/// </summary>
sealed class RunReports
{
    /// <summary>A device tells them in order, and only the last one again.</summary>
    const int Remembered = 32;

    public List<RunSubmitSessionReportResponse> answers = [];

    public RunSubmitSessionReportResponse? Find(RunSubmitSessionReportRequest asked) =>
        answers.Find(answer => answer.runId == asked.runId && answer.reportSeq == asked.reportSeq);

    public RunSubmitSessionReportResponse Add(RunSubmitSessionReportResponse answer)
    {
        answers.Add(answer);
        if (answers.Count > Remembered)
            answers.RemoveAt(0);
        return answer;
    }
}

/// <summary>The special modes, as they were won here and as a device tells of them.</summary>
sealed class SpecialModes
{
    public int astraAcknowledgedMilestoneTotalLevel;
    public bool epicEquipLimitedPackageEligible;
    public List<SaveSnapshotChallengeBestFloorEntry> challengeBestFloors = [];

    /// <summary>Levels that were won; 0 for none.</summary>
    public int highestClassic,
        highestGoldenGhoul,
        highestStardust;
    public List<SaveSnapshotClassicCheckpointClaimEntry> classicCheckpoints = [];
}
