/*
 * Pays star gems for the steps of achievements and tells the device the account's whole
 * achievement state. Claim and ClaimAll first look for a repeated key, then let Raise take in the
 * device's totals, so that progress sent along with a claim counts for it. TotalOf and DoneAt then
 * show which steps are completed, TakeStep records and pays them, and Pay remembers the answer.
 * Every request ends in Tell, which reads the stored state and so has to run after all changes.
 */
namespace Server;

/// <summary>
/// The account's achievements and the rewards that were taken for them. The gems received so far are the player's
/// achievement score.
/// </summary>
sealed class Achievements
{
    const string Catalog = "default";
    const string Unknown = "achievement_not_registered",
        NoStep = "invalid_achievement_tier",
        TooEarly = "achievement_tier_not_completed",
        Taken = "ALREADY_CLAIMED",
        Nothing = "achievement_claim_all_no_claimable";

    /// <summary>
    /// The number of floors in the tutorial. They count for achievements, though they aren't part of any paid run.
    /// </summary>
    const int FreeFloors = 20;

    /// <summary>Totals that only devices can count. They never decrease.</summary>
    public Dictionary<string, int> told = [];

    /// <summary>
    /// One entry for each paid step, known by achievement and step together. TakeStep searches it
    /// before paying.
    /// </summary>
    public List<AchievementTierClaimFb> claimed = [];
    /// <summary>
    /// Grows with each paid step and isn't worked out again from the claims, so later changes to
    /// the rewards leave it as it is.
    /// </summary>
    public int score;

    /// <summary>The last reward and the key of its request, so that a repeated request gets the same answer.</summary>
    public AchievementGrantedRewardFb paid = new();
    /// <summary>
    /// Empty until a reward is paid, and again after one whose request had no key.
    /// </summary>
    public string paidFor = "";

    public static int ScoreOf(Account account) => account.Get<Achievements>().score;

    /// <summary>
    /// Accepts the totals that a device has counted, up to what is possible on the floors played so far.
    /// </summary>
    /// <returns>How many of these totals the server keeps.</returns>
    public static int Raise(Account account, IEnumerable<AchievementProgressEntryFb> counted)
    {
        Dictionary<string, int> told = account.Get<Achievements>().told;
        int applied = 0;
        foreach (AchievementProgressEntryFb entry in counted)
        {
            // Only types whose first achievement in the list has a limit per floor are taken from
            // devices; other entries are skipped and not counted as applied.
            if (
                ListOf(account).achievements.Find(one => (int)one.counts == entry.triggerType)
                is not { onAFloor: > 0 } achievement
            )
                continue;
            // With onAFloor 3 and 10 floors seen, the most is 3 * (10 + 20) = 90, so a reported
            // 500 is stored as 90. For developers the limit is only what fits into an int.
            long most = account.IsDeveloper
                ? int.MaxValue
                : achievement.onAFloor * (Journey.Of(account).FloorsSeen(account) + FreeFloors);
            // The key is the name of the enum member, the same as in TotalOf. Renaming a member
            // would cut off the totals stored under its old name.
            string counts = $"{achievement.counts}";
            // The larger value wins, so late, repeated or negative reports can't lower a total.
            told[counts] = Math.Max(told.GetValueOrDefault(counts), (int)Math.Min(entry.progress, most));
            applied++;
        }
        return applied;
    }

    [Function("gameAchievementGetState")]
    static AchievementStateResponse Get(Account account) => Tell(account, []);

    [Function("gameAchievementReportProgress")]
    static AchievementStateResponse Report(Account account, AchievementReportRequest asked)
    {
        Raise(account, asked.progressEntries);
        return Tell(account, []);
    }

    /// <summary>
    /// Steps can be claimed in any order once they are completed. A refusal doesn't store the key,
    /// so the same request can succeed later.
    /// </summary>
    [Function("gameAchievementClaimTier", KnowsRepeats = true)]
    static AchievementStateResponse Claim(Account account, AchievementClaimTierRequest asked)
    {
        // This comes before everything else: otherwise a repeated request would find its step
        // taken and get an error instead of its reward.
        if (IsRepeated(account, asked.idempotencyKey))
            return Repeat(account);
        Raise(account, asked.progressEntries);
        if (ListOf(account).Find(asked.achievementId) is not { } achievement)
            return Tell(account, [], Unknown);
        if (asked.tierOrder < 1 || asked.tierOrder > achievement.Steps)
            return Tell(account, [], NoStep);
        // DoneAt gives the highest completed step: if it is 2, steps 1 and 2 pass and step 3 is
        // too early.
        if (achievement.DoneAt(TotalOf(account, achievement)) < asked.tierOrder)
            return Tell(account, [], TooEarly);
        return TakeStep(account, achievement, asked.tierOrder) is { } reward
            ? Pay(account, asked.idempotencyKey, reward)
            : Tell(account, [], Taken);
    }

    [Function("gameAchievementClaimAll", KnowsRepeats = true)]
    static AchievementStateResponse ClaimAll(Account account, AchievementClaimAllRequest asked)
    {
        if (IsRepeated(account, asked.idempotencyKey))
            return Repeat(account);
        Raise(account, asked.progressEntries);
        List<AchievementGrantedRewardFb> rewards = [];
        // Goes from the highest completed step down to 1. TakeStep returns null for steps already
        // taken, so only the rest is paid.
        foreach (Achievement achievement in ListOf(account).achievements)
            for (int step = achievement.DoneAt(TotalOf(account, achievement)); step > 0; step--)
                if (TakeStep(account, achievement, step) is { } reward)
                    rewards.Add(reward);
        if (rewards.Count == 0)
            return Tell(account, [], Nothing);
        // The last reward already has the final balance, so it stands for all of them.
        rewards[^1].amount = rewards.Sum(static reward => reward.amount);
        return Pay(account, asked.idempotencyKey, rewards[^1]);
    }

    /// <summary>
    /// Only the key of the last payment is known, whether one step or all were claimed. An older
    /// key is handled as a new request, but the recorded claims keep its steps from being paid
    /// twice. Requests without a key never count as repeated.
    /// </summary>
    static bool IsRepeated(Account account, string key) => key.Length > 0 && account.Get<Achievements>().paidFor == key;

    static AchievementStateResponse Repeat(Account account)
    {
        AchievementStateResponse answer = Tell(account, [account.Get<Achievements>().paid]);
        answer.idempotent = true;
        return answer;
    }

    /// <summary>
    /// Has to get the finished reward, with the sum already in it for ClaimAll, because Repeat
    /// sends this same object again.
    /// </summary>
    static AchievementStateResponse Pay(Account account, string key, AchievementGrantedRewardFb reward)
    {
        Achievements own = account.Get<Achievements>();
        own.paidFor = key;
        own.paid = reward;
        return Tell(account, [reward]);
    }

    /// <summary>Gives the reward for one step; null if it was taken before.</summary>
    static AchievementGrantedRewardFb? TakeStep(Account account, Achievement achievement, int step)
    {
        Achievements own = account.Get<Achievements>();
        if (own.claimed.Exists(claim => claim.tierOrder == step && claim.achievementId == achievement.id))
            return null;
        // This entry is what makes a later call for the same step return null.
        own.claimed.Add(
            new()
            {
                achievementId = achievement.id,
                tierOrder = step,
                claimedAtMs = account.NowMs,
            }
        );
        int gems = achievement.GemsOf(step);
        own.score += gems;
        MailGrantedRewardDto given = Rewards.Give(account, new() { item = ItemIDType.StarGem, count = gems });
        return new()
        {
            rewardKey = given.itemId,
            amount = given.count,
            channel = given.channel,
            finalCount = given.finalCount,
        };
    }

    static AchievementList ListOf(Account account) =>
        account.Content.Get<AchievementList>(AchievementList.ResourceName);

    /// <summary>
    /// A total that the server counts itself takes precedence. Only if there is none does the one
    /// told by devices apply, or 0 if they told nothing.
    /// </summary>
    static int TotalOf(Account account, Achievement achievement) =>
        new AccountTotals(account).Of(achievement.counts)
        ?? account.Get<Achievements>().told.GetValueOrDefault($"{achievement.counts}");

    /// <summary>
    /// Sends the full state even with an error, so that the device can correct what it shows. An
    /// empty error means success.
    /// </summary>
    static AchievementStateResponse Tell(Account account, List<AchievementGrantedRewardFb> granted, string error = "")
    {
        Achievements own = account.Get<Achievements>();
        List<Achievement> all = ListOf(account).achievements;
        return new()
        {
            ok = error.Length == 0,
            error = error,
            catalogId = Catalog,
            grantedRewards = granted,
            lastSyncedAtTicks = account.Now.UtcTicks,
            achievementScore = own.score,
            achievementNameplateTier = AchievementRanks.IndexOf(own.score),
            definitionEntries = [.. all.Select(Describe)],
            progressEntries =
            [
                .. all.Select(one => new AchievementProgressEntryFb
                {
                    triggerType = (int)one.counts,
                    progress = TotalOf(account, one),
                }),
            ],
            claimStates = own.claimed,
        };
    }

    /// <summary>
    /// The order is the position in the content's list, from 0, so moving an achievement there
    /// changes its sortOrder.
    /// </summary>
    static AchievementDefinitionEntryFb Describe(Achievement one, int order) =>
        new()
        {
            achievementId = one.id,
            triggerType = (int)one.counts,
            title = one.title,
            description = one.description,
            iconKey = one.icon,
            sortOrder = order,
            // All steps of a repeating achievement pay the same, so one is enough.
            tiers =
            [
                .. Enumerable
                    .Range(1, one.every > 0 ? 1 : one.Steps)
                    .Select(step => new AchievementTierDefinitionFb
                    {
                        tierOrder = step,
                        targetValue = one.TargetOf(step),
                        rewardKey = Purse.StarGem,
                        rewardAmount = one.GemsOf(step),
                    }),
            ],
        };
}
