/*
 * Builds the full picture of an account's progress from several stored records, and takes in the
 * few values that a device may report. GetSnapshot only gathers: the device's own save as JSON,
 * and beside it the fields that the server keeps itself. The two merge endpoints write, one to the
 * campaign and the other to SpecialModes. All three answer with the tag of the Journey, so a
 * change meant to be visible in it must raise the version before the tag is read.
 */
namespace Server;

/// <summary>Sends the player's progress to a new device, or to one that has lost its save.</summary>
static class Progress
{
    [Function("saveGetSnapshot")]
    static SaveSnapshotResponse GetSnapshot(Account account)
    {
        Journey journey = Journey.Of(account);
        SpecialModes modes = account.Get<SpecialModes>();
        AstraUpgrades upgrades = account.Get<AstraUpgrades>();
        SaveCopy copy = account.Get<SaveCopy>();
        // Without a stored copy the time of the answer is the current one. There can still be
        // something to restore then, as long as the account has footprints.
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
        // Adds to the serverFields built above, so it has to run before the answer is returned.
        ModeProgress.Tell(account, answer.serverFields);
        return answer;
    }

    /// <summary>Tells the highest cleared stage, which the server already knows. Only developers can set it.</summary>
    [Function("saveMergeHighestNormalStageCleared")]
    static MergeHighestNormalStageClearedResponse MergeHighest(
        Account account,
        MergeHighestNormalStageClearedRequest asked
    )
    {
        // Without this flag the stage number in the request is ignored, and the call only reads.
        if (asked.devCheatSetAuthority)
        {
            // Checked before anything is written, so a refused request leaves the stage and the
            // version as they were.
            if (!account.IsDeveloper)
                throw new RefusedException("PERMISSION_DENIED", "This account is no developer's.");
            Campaign.SetHighestNormal(account, asked.highestNormalStageCleared);
            // Raised before the answer is built, so that its tag already includes the new stage.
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
    /// Stores a few things that only the device knows, such as the best floors of the classic challenge. No reward
    /// depends on them. All other progress in the request is ignored, since the server keeps it itself.
    /// </summary>
    [Function("saveMergeServerProgress")]
    static MergeServerProgressResponse Merge(Account account, MergeServerProgressRequest asked)
    {
        SpecialModes modes = account.Get<SpecialModes>();
        // Keeps the higher value, so a device that lags behind can't lower it: 30 stored and 20
        // told stays 30.
        modes.astraAcknowledgedMilestoneTotalLevel = Math.Max(
            modes.astraAcknowledgedMilestoneTotalLevel,
            asked.astraAcknowledgedMilestoneTotalLevel
        );
        // Once true this stays true, whatever later requests say.
        modes.epicEquipLimitedPackageEligible |= asked.epicEquipLimitedPackageEligible;
        // Entries for levels outside 1 to ChallengeRules.Levels are skipped, so they never add a
        // row to the stored list.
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
            // The stored best is the lower limit, so it never falls: with 12 stored, a told 9
            // leaves 12. The upper limit cuts off floors that don't exist. Math.Clamp throws if
            // the lower limit is above the upper one, so ChallengeRules.Floors must not drop below
            // a best that is already stored.
            best.bestFloor1Based = Math.Clamp(told.bestFloor1Based, best.bestFloor1Based, ChallengeRules.Floors);
        }
        return new() { ok = true, etag = Journey.Of(account).Tag };
    }
}
