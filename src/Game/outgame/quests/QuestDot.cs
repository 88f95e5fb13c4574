/*
 * Shows on the camp's quest pin whether a reward waits, in the daily quests or in the
 * achievements. While it is enabled, events of both managers call Look, which refreshes the dot
 * through the base class and reports claimable daily quests to the statistics.
 */
using OutGame.Analytics;

/// <summary>The dot on the quests: a quest or an achievement has a reward to take.</summary>
public sealed class QuestDot() : CampDot(CampPinTarget.Quest)
{
    static DailyQuestManager Quests => DailyQuestManager.Instance;
    static AchievementManager Achievements => AchievementManager.Instance;

    protected override bool IsWaiting => Quests.CountClaimable() > 0 || Achievements.HasClaimableAchievementRewards();

    public override void Look()
    {
        base.Look();
        // Achievements can light the dot but don't enter this report. Look runs on many events, so
        // the report is marked with the Visit dedup.
        if (Quests.CountClaimable() is > 0 and var waiting)
            RetentionTelemetry.ReportReward(
                RtRewardSource.DailyQuest,
                Quests.CurrentDailyId,
                RtRewardPhase.Available,
                waiting,
                resourceId: null,
                amount: null,
                nextResetAtMs: null,
                RtAuthority.ClientObserved,
                RtDedup.Visit
            );
    }

    protected override void Enabled()
    {
        Quests.OnQuestCompleted += Look;
        Quests.OnQuestClaimed += Look;
        Quests.OnMilestoneProgressChanged += Look;
        Quests.OnServerStateRefreshed += Look;
        Achievements.OnProgressChanged += Look;
        base.Enabled();
    }

    protected override void Disabled()
    {
        // Mirrors Enabled one by one: a handler left behind would keep this dot referenced by the
        // manager and still call Look.
        Quests.OnQuestCompleted -= Look;
        Quests.OnQuestClaimed -= Look;
        Quests.OnMilestoneProgressChanged -= Look;
        Quests.OnServerStateRefreshed -= Look;
        Achievements.OnProgressChanged -= Look;
    }
}
