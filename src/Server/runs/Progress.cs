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

    /// <summary>
    /// Tells the highest stage, which the server knows from the clears. Only a developer's device knows better.
    /// </summary>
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
    /// Takes over what the device has shown. How far the account came isn't the device's to say, except for the best
    /// floors of the old challenge, which pay nothing: all else follows from what it has cleared.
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
            {
                best = new() { challengeLevel = told.challengeLevel };
                modes.challengeBestFloors.Add(best);
            }
            best.bestFloor1Based = Math.Clamp(told.bestFloor1Based, best.bestFloor1Based, ChallengeRules.Floors);
        }
        return new() { ok = true, etag = Journey.Of(account).Tag };
    }
}
