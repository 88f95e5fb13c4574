/*
 * Checks the daily quests from the selection of a day to the payment of its rewards, by sending
 * requests to a server started for the test. Ask fetches the quests and the date of the current
 * day. Its answer is handed to Claim, ClaimAll or Milestone, which by default build their
 * idempotency key from that date and send the progress along with the claim. A test can therefore
 * keep an old answer and claim for a day that has passed. WithFive fixes which quests can be
 * drawn, so that rewards can be given as exact numbers. Days pass by moving the account's clock.
 */
using Server;
using Xunit;

public sealed class DailyQuestsTests
{
    /// <summary>More than any quest asks for.</summary>
    const int Enough = 1000;

    /// <summary>
    /// Used for an account started without content of its own. Tests that change the rules do so on
    /// content from SteadyContent.Read.
    /// </summary>
    static QuestRules Rules => OneAccount.Content.Get<QuestRules>(QuestRules.ResourceName);

    [Fact]
    public async Task A_quest_is_paid_once_and_not_before_it_is_done()
    {
        await using OneAccount account = await OneAccount.Start(content: WithFive());
        QuestDailyStatusResponse today = await Ask(account);
        string first = today.selectedQuests[0];
        // The refused claim and the paid one after it send the same key, so a refusal must not use
        // the key up.
        Assert.Equal("ERR_QUEST_NOT_COMPLETED", (await Claim(account, today, first, done: 0)).error);
        QuestClaimRewardResponse paid = await Claim(account, today, first);
        Assert.Equal($"StarGem +5 = {OneAccount.FirstGems + 5}, PassExp +40 = 40", Told(paid.rewards));
        // The same key again is answered as a repeat of the paid claim, while a new key for the
        // same quest in the next step is an error.
        Assert.True((await Claim(account, today, first)).idempotent);
        Assert.Equal("ERR_ALREADY_CLAIMED", (await Claim(account, today, first, key: "other")).error);
        Assert.Equal("ERR_QUEST_NOT_FOUND", (await Claim(account, today, "daily_nothing")).error);
    }

    [Fact]
    public async Task All_that_is_done_can_be_claimed_together_and_brings_the_chest()
    {
        // One quest is claimed by itself first, so four remain: 4 * 5 + 130 = 150 gems. The pass
        // experience is 4 * 40 = 160 and reaches 200 with the 40 from the first quest.
        const int Quests = 5,
            ChestGems = 130,
            Gems = (Quests - 1) * 5 + ChestGems;
        await using OneAccount account = await OneAccount.Start(content: WithFive());
        QuestDailyStatusResponse today = await Ask(account);
        await Claim(account, today, today.selectedQuests[0]);
        // Milestone reports all five quests as done, but only one has been claimed, and that is
        // not enough for the chest.
        Assert.Equal("ERR_QUEST_NOT_COMPLETED", (await Milestone(account, today)).error);
        QuestClaimAllResponse all = await ClaimAll(account, today);
        Assert.Equal((Quests - 1, true), (all.claimedQuests.Count, all.milestoneClaimed));
        Assert.Equal(
            $"StarGem +{Gems} = {OneAccount.FirstGems + 5 + Gems}, PassExp +160 = 200, universalFragment +25 = 25",
            Told(all.rewards)
        );
        // Another signature gives another key, so this is a new request and not a repeat of the
        // one that was paid.
        Assert.Equal("ERR_NOTHING_TO_CLAIM", (await ClaimAll(account, today, "again")).error);
        // ClaimAll has already opened the chest. Asking for it by itself is no error, but brings
        // no rewards.
        QuestClaimMilestoneResponse chest = await Milestone(account, today);
        Assert.Equal((true, "already_claimed_other", 0), (chest.ok, chest.claimResult, chest.rewards.Count));
        QuestDailyStatusResponse after = await Ask(account);
        Assert.Equal((true, Quests), (after.milestoneClaimed, after.questEntries.Count(static quest => quest.claimed)));
    }

    /// <summary>Whoever has taken each quest by itself also opens the chest by itself.</summary>
    [Fact]
    public async Task The_chest_pays_once_also_under_another_key()
    {
        await using OneAccount account = await OneAccount.Start(content: WithFive());
        QuestDailyStatusResponse today = await Ask(account);
        foreach (string quest in today.selectedQuests)
            Assert.True((await Claim(account, today, quest)).ok);
        // The two requests run one after the other, so the first is the one that pays and the
        // second finds the chest taken.
        QuestClaimMilestoneResponse chest = await Milestone(account, today),
            again = await Milestone(account, today, "again");
        Assert.Equal(
            ("claimed", "already_claimed_other", 0),
            (chest.claimResult, again.claimResult, again.rewards.Count)
        );
        Assert.NotEmpty(chest.rewards);
    }

    /// <summary>The claim waited in the queue for days, and today there is a quest of the same name.</summary>
    /// <param name="away">For how many days he has played nothing after that.</param>
    /// <param name="played">On how many days he has played since.</param>
    [Theory]
    [InlineData(0, 1, "")]
    [InlineData(0, 7, "")]
    [InlineData(0, 8, "ERR_QUEST_DAY_OVER")]
    [InlineData(100, 1, "")]
    public async Task A_late_claim_is_settled_against_its_own_day(int away, int played, string error)
    {
        await using OneAccount account = await OneAccount.Start(content: WithFive());
        QuestDailyStatusResponse then = await Ask(account),
            today = then;
        account.WaitDays(away);
        // Ask is called on each played day. The rows show that these days count and not those of
        // the calendar: after 7 played days the old claim is still paid and after 8 it is over,
        // but after 100 days away and 1 played it is paid, 101 days late.
        for (int day = 0; day < played; day++)
        {
            account.WaitDays(1);
            today = await Ask(account);
        }
        Assert.NotEqual(then.currentDate, today.currentDate);
        // The old answer still holds the old date, so the key names that day although daily_kill
        // is also among today's quests.
        Assert.Equal(error, (await Claim(account, then, "daily_kill")).error);
        // Today's quests must keep progress 0 and stay unclaimed, whether the late claim was paid
        // or refused.
        Assert.All((await Ask(account)).questEntries, static quest =>
            Assert.Equal((0, false), (quest.progress, quest.claimed))
        );
    }

    [Fact]
    public async Task What_is_reported_counts_up_to_the_target()
    {
        await using OneAccount account = await OneAccount.Start(content: WithFive());
        await Ask(account);
        Assert.Equal((true, 30), await Report("daily_kill", 30));
        // The target is 40 and 30 are already counted. Adding int.MaxValue to them would not fit
        // into an int, so the result has to stop at 40 without wrapping round to a negative
        // number.
        Assert.Equal((true, 40), await Report("daily_kill", int.MaxValue));
        // A negative amount is refused and takes nothing away. The unknown quest in the next step
        // has no progress to show.
        Assert.Equal((false, 40), await Report("daily_kill", -5));
        Assert.Equal((false, 0), await Report("daily_nothing", 1));

        async Task<(bool, int)> Report(string quest, int amount)
        {
            QuestReportResponse answer = await account.Ask<QuestReportResponse>(
                "questReportProgress",
                new QuestReportRequest { questId = quest, amount = amount }
            );
            return (answer.ok, answer.progress);
        }
    }

    /// <summary>A run may begin on one day and be told on the next.</summary>
    [Fact]
    public async Task What_a_run_reports_counts_for_the_day_on_which_it_was_done()
    {
        await using OneAccount account = await OneAccount.Start(content: WithFive());
        string day = (await Ask(account)).currentDate;
        account.WaitDays(1);
        // Three reports for the same quest: 2 for yesterday, 1 for today and 1 for a day in the
        // year 2000. The first two are applied and the third is left out, so the count is 2 and
        // today's progress is 1.
        RunSubmitSessionReportResponse run = await account.Ask<RunSubmitSessionReportResponse>(
            "gameRunSubmitClientSessionReport",
            new RunSubmitSessionReportRequest
            {
                runId = "a",
                reportSeq = 1,
                questDeltas =
                [
                    new()
                    {
                        questId = "daily_chest",
                        amount = 2,
                        dayKey = day,
                    },
                    new()
                    {
                        questId = "daily_chest",
                        amount = 1,
                        dayKey = (await Ask(account)).currentDate,
                    },
                    new()
                    {
                        questId = "daily_chest",
                        amount = 1,
                        dayKey = "2000-01-01",
                    },
                ],
            }
        );
        Assert.Equal(
            (2, 1),
            (
                run.questAppliedCount,
                (await Ask(account)).questEntries.Single(static quest => quest.questId == "daily_chest").progress
            )
        );
        // This claim sends no progress of its own, so it relies on the 2 from the run having been
        // counted for yesterday, the day named in the key.
        Assert.True(
            (
                await account.Ask<QuestClaimRewardResponse>(
                    "questClaimReward",
                    new QuestClaimRewardRequest
                    {
                        questId = "daily_chest",
                        idempotencyKey = $"claim:questSingle:{day}:daily_chest",
                    }
                )
            ).ok
        );
    }

    /// <summary>
    /// Over many days with everything in the pool: different kinds, one summon at most, and larger ones only later.
    /// </summary>
    [Fact]
    public async Task A_day_brings_different_quests_that_can_be_done()
    {
        Content content = SteadyContent.Read();
        QuestRules rules = content.Get<QuestRules>(QuestRules.ResourceName);
        // An account with the usual content must get only quests that are ready, open from day 1
        // and not tied to a stage.
        await using OneAccount ready = await OneAccount.Start();
        Assert.All((await Ask(ready)).selectedQuests, static quest =>
            Assert.True(Rules.GetQuestById(quest) is { isReady: true, fromDay: 1, afterStage: null })
        );
        // The rules are changed before the server starts with this content, so the account below
        // draws from the whole pool.
        foreach (DailyQuestRule rule in rules.questPool)
            rule.isReady = true;
        await using OneAccount account = await OneAccount.Start(content: content);
        HashSet<string> seen = [];
        // The clock moves on by one day after each round, so the counter keeps step with the
        // account's own days and can be compared with fromDay.
        for (int day = 1; day <= 30; day++, account.WaitDays(1))
        {
            List<DailyQuestRule> quests =
            [
                .. (await Ask(account)).selectedQuests.Select(quest => rules.GetQuestById(quest)),
            ];
            // Seven quests of seven kinds: a kind that came twice would lower the second number.
            Assert.Equal((7, 7), (quests.Count, quests.Select(static quest => quest.questType).Distinct().Count()));
            Assert.True(
                quests.Count(static quest =>
                    quest.questType is DailyQuestType.HeroGacha or DailyQuestType.EquipmentGacha
                ) <= 1
                    && quests.TrueForAll(quest => quest.fromDay <= day)
            );
            seen.UnionWith(quests.Select(static quest => quest.questId));
        }
        // Thirty days must be enough to bring up the whole pool except the quests with an
        // afterStage. Those are not expected, as the account does nothing here but ask for its
        // quests.
        Assert.Equal(rules.questPool.Count(static quest => quest.afterStage is null), seen.Count);
    }

    /// <summary>Whoever has played every day for a month has many days that could be forgotten in its place.</summary>
    [Fact]
    public async Task Today_is_remembered_when_the_clock_was_ahead_for_a_while()
    {
        await using OneAccount account = await OneAccount.Start();
        QuestDailyStatusResponse today = await Ask(account);
        // The step of the loop asks again after the clock has moved, so the next claim is built
        // for the new day. After 31 claimed days, the answer left over is that of the 32nd, which
        // is still unclaimed.
        for (int day = 0; day < 31; day++, today = await Ask(account))
        {
            Assert.True((await Claim(account, today, today.selectedQuests[0])).ok);
            account.WaitDays(1);
        }
        string taken = today.selectedQuests[0];
        Assert.True((await Claim(account, today, taken)).ok);
        DateTimeOffset right = account.Clock.GetUtcNow();
        // Asking a year ahead opens a day in the future, and once the clock is set back the
        // present day is older than that one. The claim made on it must still be known.
        account.Clock.AdjustTime(right.AddDays(365));
        await Ask(account);
        account.Clock.AdjustTime(right);
        Assert.True((await Ask(account)).questEntries.Single(quest => quest.questId == taken).claimed);
    }

    /// <summary>Five quests, as many as the chest needs, whatever else there is by now.</summary>
    static Content WithFive()
    {
        Content content = SteadyContent.Read();
        // The assignment also turns off the quests that are not named, so other quests in the pool
        // do not change the rewards the tests expect.
        foreach (DailyQuestRule rule in content.Get<QuestRules>(QuestRules.ResourceName).questPool)
            rule.isReady =
                rule.questId is "daily_kill" or "daily_floors" or "daily_chest" or "daily_satiety" or "daily_karma";
        return content;
    }

    static Task<QuestDailyStatusResponse> Ask(OneAccount account) =>
        account.Ask<QuestDailyStatusResponse>("questGetDailyStatus", new QuestDailyStatusRequest());

    /// <summary>
    /// The date in the key comes from the given day and not from the clock, which lets a test claim
    /// for an earlier one. The progress travels with the claim, so no report is needed first, and a
    /// progress of 0 makes an unfinished quest. A key passed in replaces the whole default, date
    /// included.
    /// </summary>
    static Task<QuestClaimRewardResponse> Claim(
        OneAccount account,
        QuestDailyStatusResponse day,
        string quest,
        int done = Enough,
        string? key = null
    ) =>
        account.Ask<QuestClaimRewardResponse>(
            "questClaimReward",
            new QuestClaimRewardRequest
            {
                questId = quest,
                idempotencyKey = key ?? $"claim:questSingle:{day.currentDate}:{quest}",
                progressEntries = [new() { questId = quest, progress = done }],
            }
        );

    /// <summary>
    /// The signature is the last part of the key. The same one on the same day repeats a request,
    /// and another one makes a new request.
    /// </summary>
    static Task<QuestClaimAllResponse> ClaimAll(
        OneAccount account,
        QuestDailyStatusResponse day,
        string signature = "1"
    ) =>
        account.Ask<QuestClaimAllResponse>(
            "questClaimAll",
            Context($"claim:questAll:{day.currentDate}:{signature}", day)
        );

    /// <summary>
    /// Without a key passed in, a day has one key for its chest, so two plain calls for the same
    /// day are the same request.
    /// </summary>
    static Task<QuestClaimMilestoneResponse> Milestone(
        OneAccount account,
        QuestDailyStatusResponse day,
        string? key = null
    ) =>
        account.Ask<QuestClaimMilestoneResponse>(
            "questClaimMilestone",
            Context(key ?? $"claim:questMilestone:{day.currentDate}", day)
        );

    /// <summary>
    /// Reports all quests of the day as done, the already claimed ones too, so the outcome depends
    /// on what was claimed before and not on progress.
    /// </summary>
    static QuestClaimContextRequest Context(string key, QuestDailyStatusResponse day) =>
        new()
        {
            idempotencyKey = key,
            progressEntries =
            [
                .. day.selectedQuests.Select(static quest => new QuestProgressSyncEntryFb
                {
                    questId = quest,
                    progress = Enough,
                }),
            ],
        };

    /// <summary>
    /// Shows the amount gained and the total after it: "PassExp +160 = 200" means that 40 were
    /// there before. The rewards keep the order of the answer, so the expected texts depend on that
    /// order too.
    /// </summary>
    static string Told(List<QuestRewardEntryFb> rewards) =>
        string.Join(", ", rewards.Select(static reward => $"{reward.itemId} +{reward.count} = {reward.finalCount}"));
}
