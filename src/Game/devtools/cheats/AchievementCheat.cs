using Engine;

/// <summary>
/// Lets one more count for an achievement. Counts that are kept by devices are sent to the server. The others follow
/// from the account's progress, which is raised on this device only.
/// </summary>
public sealed class AchievementCheat
{
    bool _isUnderWay;

    /// <summary>True for achievements that the page leaves out, since other pages raise what they count.</summary>
    public static bool IsExcludedAchievementCheatType(AchievementTriggerType counts) =>
        counts
            is AchievementTriggerType.RegisterBlessingCodex
                or AchievementTriggerType.OwnHeroCount
                or AchievementTriggerType.OwnMaxBreakthroughHeroCount
                or AchievementTriggerType.ClearStageChapter2
                or AchievementTriggerType.ClearChapterChapter2;

    public static bool IsAuthorityBackedAchievementType(AchievementTriggerType counts) => AchievedTotals.Has(counts);

    public async Task Add(AchievementManager achievements, Achievement achievement, string name)
    {
        if (_isUnderWay)
            return;
        _isUnderWay = true;
        try
        {
            if (!IsAuthorityBackedAchievementType(achievement.counts))
            {
                achievements.UpdateProgress(achievement.counts, 1);
                await achievements.FlushPendingProgressAsync();
            }
            else if (TryIncrementAuthorityBackedAchievementProgress(achievement.counts))
                achievements.RefreshFromSaveCache(emitEvents: true);
            else
            {
                CheatManager.SetMetaCheatStatus(Game.Of<Texts>().Get("cheat.achievements.not_this"));
                return;
            }
            CheatManager.SetMetaCheatStatus(
                Game.Of<Texts>()
                    .Format("cheat.achievements.done", name, achievements.GetTotalProgress(achievement.counts))
            );
        }
        finally
        {
            _isUnderWay = false;
        }
    }

    /// <summary>Returns false, and changes nothing, for what can't be raised this way.</summary>
    static bool TryIncrementAuthorityBackedAchievementProgress(AchievementTriggerType counts)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        ServerAuthorityData account = save.Server;
        switch (counts)
        {
            case AchievementTriggerType.ClearStage:
                account.highestNormalStageCleared++;
                break;
            case AchievementTriggerType.ClearChapter:
                account.highestNormalStageCleared = Math.Max(
                    account.highestNormalStageCleared,
                    CampaignProgressService.LegacyChapterOneNormalLastStageIndex
                );
                break;
            case AchievementTriggerType.ReachAstraLevel:
                account.astraAttackLevel++;
                break;
            case AchievementTriggerType.ClearGoldenGhoulStage:
                account.highestGoldenGhoulCleared++;
                break;
            case AchievementTriggerType.ClearChallengeMode:
                account.highestClassicChallengeCleared++;
                break;
            default:
                return false;
        }
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        return true;
    }
}
