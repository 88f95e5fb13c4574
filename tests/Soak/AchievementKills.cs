using System.Text.Json;
using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody achieves things and takes his rewards on a line that loses, delays, doubles and refuses, and the power goes at random
/// moments. Each step must be paid once, and both sides must count the same.
/// </summary>
static class AchievementKills
{
    const int LongestLife = 20, Gems = 300, MoreThanUsual = 100_000;
    const string Refused = "gameAchievementClaimTier gameAchievementClaimAll gameAchievementReportProgress gameAchievementGetState";

    [Trial("--achievement-kills", "cuts the power while somebody achieves things and takes his rewards over a bad line, and looks whether each step is paid once")]
    public static int Run(int kills = 250, int calls = 10_000, int seed = 1)
    {
        Content content = ServerContent.Read();
        // As if he had seen all floors there are.
        foreach (Achievement one in content.Get<AchievementList>(AchievementList.ResourceName).achievements) one.onAFloor *= MoreThanUsual;
        var (chance, wall, files) = (new Random(seed), new RestedClock(), new ForgetfulFiles());
        using var server = new OwnServer(wall, content);
        int asked = 0, wrong = 0, paid = 0;
        for (int life = 0; life <= kills || asked < calls; life++)
        {
            GameDriver driver = GameDriver.Start("ground", seed: life + 1, files: files, server: new LastingServer(server), wallClock: wall);
            try
            {
                driver.SignIn();
                driver.Find<SaveLoadDataManager>().InitializeFromLocal();
                driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
                AchievementManager achievements = driver.Find<AchievementManager>();
                UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
                Task begun = purse.InitializeCurrency();
                for (int steps = 600 * Clock.StepsPerSecond; !begun.IsCompleted; steps--)
                {
                    if (steps == 0) throw new TimeoutException($"life {life}: nothing more happens");
                    Step();
                }
                // Now and then all is calm, and then both must agree.
                if (life % 5 == 0) Compare(driver, achievements, purse);
                files.CallsLeft = chance.Next(1, 200);
                for (int steps = chance.Next(1, LongestLife * Clock.StepsPerSecond); steps > 0 && files.CallsLeft > 0; steps--)
                {
                    if (steps % 30 == 0) Trouble(driver.Server, chance);
                    if (chance.Next(10) == 0) achievements.UpdateProgress(achievements.All[chance.Next(achievements.All.Count)].counts, chance.Next(1, 50));
                    if (chance.Next(10) == 0) Ask(achievements);
                    Step();
                }
            }
            catch (IOException) { }
            finally
            {
                driver.Log.Errors.Clear();
                // Without power its last save fails, and says so.
                try { driver.Dispose(); }
                catch (InvalidOperationException) when (files.CallsLeft <= 0) { }
                files.Restart(chance);
            }

            void Step()
            {
                driver.Step();
                wall.Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
            }
        }
        Console.WriteLine(JsonSerializer.Serialize(new { kills, asked, paid, wrong }));
        return wrong == 0 && paid > 0 ? 0 : 1;

        void Ask(AchievementManager achievements)
        {
            asked++;
            Achievement one = achievements.All[chance.Next(achievements.All.Count)];
            Task call = chance.Next(10) switch
            {
                < 2 => achievements.ForceFlushProgressAsync(),
                2 => achievements.ClaimRewardAsync("", 0),
                // Mostly one that waits.
                < 9 => achievements.All.FirstOrDefault(waiting => achievements.GetFocus(waiting).CanClaim) is { } ready ? achievements.ClaimRewardAsync(ready.id, achievements.GetFocus(ready).Step) : achievements.FlushPendingProgressAsync(),
                _ => achievements.ClaimRewardAsync(one.id, achievements.GetFocus(one).Step),
            };
            call.Watch("achievements");
        }

        void Compare(GameDriver driver, AchievementManager achievements, UserCurrencyManager purse)
        {
            driver.Ask(async _ =>
            {
                await achievements.ForceFlushProgressAsync();
                await purse.SyncBalancesAsync(silent: true);
                return true;
            });
            AchievementStateResponse there = driver.Ask(ct => BackendClients.Achievement.GetStateAsync(new(), forceRefresh: true, ct));
            int gems = (int)driver.Ask(BackendClients.Wallet.GetBalancesAsync).entries!.Single(static balance => balance.currency == "StarGem").amount; // It tells all.
            int worth = there.claimStates.Sum(claim => achievements.All.Single(one => one.id == claim.achievementId).GemsOf(claim.tierOrder));
            paid = there.claimStates.Count;
            Expect((gems, there.achievementScore) == (Gems + worth, worth) && there.claimStates.DistinctBy(static claim => (claim.achievementId, claim.tierOrder)).Count() == paid,
                $"{gems} gems and a score of {there.achievementScore} on the server, and all steps come to {worth}");
            Expect((purse.StarGem, achievements.Score) == (gems, worth), $"{purse.StarGem} gems and a score of {achievements.Score} on the device, {gems} and {worth} on the server");
            Expect(there.claimStates.TrueForAll(claim => achievements.IsClaimed(claim.achievementId, claim.tierOrder)), "the device doesn't know all that was taken");
            foreach (AchievementProgressEntryFb entry in there.progressEntries)
                Expect(entry.progress == achievements.GetTotalProgress((AchievementTriggerType)entry.triggerType), $"{(AchievementTriggerType)entry.triggerType}: {achievements.GetTotalProgress((AchievementTriggerType)entry.triggerType)} on the device, {entry.progress} on the server");
        }

        void Expect(bool isRight, string problem)
        {
            if (isRight) return;
            wrong++;
            if (wrong < 20) Console.Error.WriteLine(problem);
        }
    }

    static void Trouble(SteppedLine line, Random chance)
    {
        (line.IsDouble, line.DelaySeconds, line.LostAnswers, line.LostRequests) = (chance.Next(3) == 0, chance.Next(3) * 0.3, 0, 0);
        if (chance.Next(6) == 0) line.LostAnswers = 1;
        if (chance.Next(12) == 0) line.LostRequests = 1;
        line.IsCut = chance.Next(8) == 0;
        line.IsRefusing = chance.Next(10) == 0;
        line.Troubled = line.IsRefusing ? Refused.Split(' ') : null;
    }
}
