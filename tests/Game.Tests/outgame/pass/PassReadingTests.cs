/*
 * Checks how PassService turns a server's JSON into passes, and which answer stays when several
 * overlap. A GameDriver runs a signed-in game, and Answer sets the text that one server function
 * gives back. Read then asks PassService for the pass with a forced refresh, and Describe puts the
 * result into one line to compare. The tests about time slow the server down and let the driver's
 * clock run in steps, so there the order of asking, waiting and changing the delay matters. A few
 * tests at the end call PassService's rules directly. xUnit makes a new object for each case, so
 * no case sees another's passes.
 */
using System.Collections;
using System.Reflection;
using Engine;
using Xunit;
using static PassService;

/// <summary>What other servers may answer, and what becomes of an answer that comes too late.</summary>
public sealed class PassReadingTests : IDisposable
{
    /// <summary>
    /// The server functions behind the list and a single pass. They are both the keys under which
    /// Answer sets a text and the names by which Asked counts calls.
    /// </summary>
    const string List = "gamePassGetList",
        Detail = "gamePassGetDetail";

    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");

    public PassReadingTests()
    {
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Each row holds a season, a progress and the line Describe should make of them. In the first,
    /// the gift with count 0 and the empty one fall away, as do level 0 and the bare 7. Level 2 is
    /// left and sets the maximum. In the second, 160.9 becomes 160, which covers 50 + 100 and so
    /// reaches level 2. In the draw row, 25 draws less the baseline of 3 leave 22. In the last,
    /// level 25 lies between two rewarded levels, so 20 is the one reached.
    /// </summary>
    [Theory]
    // Numbers may be written as texts. Gifts without a name or a number are left out, and so is what isn't a level.
    [InlineData(
        """{"tiers":[{"tier":2,"needExp":"150","freeTrack":[{"itemId":"gem","amount":"30"}"""
            + """,{"id":"gem","count":0},{}]},{"level":0},7]}""",
        """{"currentExp":"12"}""",
        "xp 0/2, 12 points, 2: 150 gem x30"
    )]
    // Levels may come in any order, and the rewards that were taken as a list. Only true says yes.
    [InlineData(
        """{"maxLevel":3,"tiers":[{"level":2,"xpRequired":100},{"level":1,"xp":50}]}""",
        """{"currentExp":160.9,"hasPremium":1,"premiumPurchased":true,"claimedFreeRewards":[1,"2"]}""",
        "xp 0/3, 160 points, special, taken 2, 1: 50, 2: 100, reached 2"
    )]
    // Nobody gets beyond a level that doesn't say how many points it needs.
    [InlineData(
        """{"tiers":[{"level":1,"xp":100},{"level":2},{"level":3,"xp":100}]}""",
        """{"currentExp":9999}""",
        "xp 0/3, 9999 points, 1: 100, 2: 0, 3: 100, reached 1"
    )]
    // Other passes count draws since the season began, floors of the mine, or levels of Astra, and no points.
    [InlineData(
        """{"progressionMode":"equipment_draw_count","rewards":[{"level":1},{"level":2,"xp":15},{"level":3}]}""",
        """{"equipmentDrawBaseline":3,"equipmentDrawCount":25}""",
        "equipment_draw_count 2/3, 0 points, 1: 0, 2: 15, 3: 0, reached 2"
    )]
    [InlineData(
        """{"progressionMode":"hidden_mine_floor","tiers":[{"level":1},{"level":2},{"level":3}]}""",
        """{"currentExp":59}""",
        "hidden_mine_floor 2/3, 59 points, 1: 0, 2: 0, 3: 0, reached 2"
    )]
    [InlineData(
        """{"progressionMode":"astra_level","maxLevel":30,"tiers":[{"level":10},{"level":20},{"level":30}]}""",
        """{"currentLevel":25}""",
        "astra_level 25/30, 0 points, 10: 0, 20: 0, 30: 0, reached 20"
    )]
    public void A_pass_is_read_however_it_is_spelt(string season, string progress, string expected)
    {
        Answer(
            Detail,
            """{"ok":true,"data":{"ok":true,"season":{"season":""" + season + ",\"progress\":" + progress + "}}}"
        );
        Assert.Equal(expected, Describe(Read("a")));
    }

    /// <summary>Fields are filled by their names, so a misspelt one would stay empty without a word.</summary>
    [Fact]
    public void All_that_is_known_of_a_pass_is_told_by_the_server()
    {
        // The text is written from the record's own fields, so a field added to PassItemFb is sent
        // here without a change to the test.
        string told = Game.Own<WireJson>().Write(Filled(typeof(PassItemFb)));
        // Three dollar signs make three braces the mark of a hole, so the single and double braces
        // of the JSON stay as they are.
        Answer(Detail, $$$"""{"ok":true,"data":{"ok":true,"season":{{{told}}}}}""");
        // Nothing shows the price of the special side any more.
        Assert.Equal([nameof(BattlePassDetail.premiumPrice)], Empty(Read("x")));

        // Gives each field a value that differs from the default of its type and goes down into
        // records and lists. It knows only text, int, bool, lists and classes that can be made
        // without arguments. A field of another kind needs a branch of its own, and a record that
        // contains its own type would never end.
        static object Filled(Type type)
        {
            if (type == typeof(string))
                return "x";
            if (type == typeof(int))
                return 3;
            if (type == typeof(bool))
                return true;
            object record = Activator.CreateInstance(type);
            // A list gets one item of its element type, so that Empty has something to look into.
            if (record is IList list)
                list.Add(Filled(type.GetGenericArguments()[0]));
            else
                foreach (FieldInfo field in type.GetFields())
                    field.SetValue(record, Filled(field.FieldType));
            return record;
        }

        // Names the fields that still hold what a newly made record holds. Of a list with items,
        // the first stands for all, since Filled puts in just one.
        static IEnumerable<string> Empty(object record)
        {
            object unread = Activator.CreateInstance(record.GetType());
            foreach (FieldInfo field in record.GetType().GetFields())
                if (field.GetValue(record) is not IList { Count: > 0 } list)
                {
                    // The comparison is with a new record rather than with null or zero, so a
                    // field with a starting value of its own also counts as unread.
                    if (Equals(field.GetValue(record), field.GetValue(unread)))
                        yield return field.Name;
                }
                else
                    foreach (string name in Empty(list[0]))
                        yield return name;
        }
    }

    /// <summary>
    /// Hours are rounded up. The first number is 1 day and 50 minutes after the start of 2026,
    /// which gives 1 day and 1 hour, and the second is the same moment in milliseconds. 2 days and
    /// 23.5 hours become 3 days and 0 hours. A negative number of days means that the pass is over.
    /// </summary>
    [Theory]
    [InlineData("1767315000", 1, 1)]
    [InlineData("1767315000000", 1, 1)]
    [InlineData("\"2026-01-02T01:30:00\"", 1, 2)]
    [InlineData("\"2026-01-03 23:30\"", 3, 0)]
    [InlineData("\"2025-12-31T23:59:59Z\"", -1, -1)]
    [InlineData("\"some day\"", 0, 0)]
    public void An_end_is_an_end_in_any_form(string end, int days, int hours)
    {
        // It is the first of January 2026, some seconds after midnight.
        Answer(
            List,
            $$$"""{"ok":true,"data":{"seasons":[{"passId":"a","season":{"seasonEndDate":{{{end}}}}},{"season":{}}]}}"""
        );
        // The second season has no id and must be dropped, for SingleOrDefault throws when it
        // finds two.
        BattlePassListEntry? pass = _driver
            .Ask(static _ => GetBattlePassListAsync(forceRefresh: true))
            .SingleOrDefault();
        // Only a pass whose end has gone by is left out. One with an unreadable end stays in the
        // list.
        Assert.Equal(days < 0, pass is null);
        // A row whose end gives no time is judged by the check above alone.
        if (PassTimes.Read(pass?.endDate) is { } known)
            Assert.Equal((days, hours), PassTimes.Left(known));
    }

    /// <summary>
    /// In turn: a refusal of the whole call, a refusal inside the data, data without a season, and
    /// text that isn't JSON.
    /// </summary>
    [Theory]
    [InlineData("""{"ok":false}""")]
    [InlineData("""{"ok":true,"data":{"ok":false,"season":{}}}""")]
    [InlineData("""{"ok":true,"data":{}}""")]
    [InlineData("<html>")]
    public void An_answer_that_cant_be_read_leaves_what_was_known(string answer)
    {
        const string Pass = "stage_clear_main_001";
        int? levels = Read(Pass)?.tiers.Count;
        // Without this check, two failed readings would both give null and pass as equal.
        Assert.True(levels > 0);
        Answer(Detail, answer);
        Assert.Equal(levels, Read(Pass)?.tiers.Count);
        // This pass was never read before, so there is nothing to fall back on.
        Assert.Null(Read("other"));
        _driver.Server.Instead = null;
        Assert.NotNull(_driver.Ask(static _ => GetBattlePassDetailAsync("mine_pass_01", forceRefresh: false)));
    }

    [Fact]
    public void Late_answers_are_read_again()
    {
        // With a second's delay, both questions are on their way at once. The forced one must not
        // share the answer of the other, hence two calls.
        _driver.Server.DelaySeconds = 1;
        Task<List<BattlePassListEntry>?> one = GetBattlePassListAsync(forceRefresh: false),
            other = GetBattlePassListAsync(forceRefresh: true);
        _driver.Run(2);
        Assert.True(one.IsCompleted && other.IsCompleted);
        Assert.Equal(2, Asked(List));
        // The player does something for a pass while the answers are on their way.
        one = GetBattlePassListAsync(forceRefresh: true);
        Task<BattlePassDetail?> pass = GetBattlePassDetailAsync("astra_pass_1", forceRefresh: false);
        _driver.Run(0.5f);
        // Half of the second has passed, so both answers were asked for before the change and must
        // not be kept.
        InvalidateCachesForAstraProgress();
        _driver.Run(4);
        Assert.True(one.IsCompletedSuccessfully && pass.IsCompletedSuccessfully);
        // The list was asked for twice above, once here and once again after the change. The pass
        // was asked for once and then again.
        Assert.Equal((4, 2), (Asked(List), Asked(Detail)));
    }

    [Fact]
    public void A_later_question_may_be_answered_sooner()
    {
        Answer(Detail, Told(points: 10));
        _driver.Server.DelaySeconds = 2;
        Task<BattlePassDetail?> slow = GetBattlePassDetailAsync("a", forceRefresh: false);
        _driver.Run(0.5f);
        // The later question is to overtake the first, which was asked with two seconds of delay.
        _driver.Server.DelaySeconds = 0;
        Answer(Detail, Told(points: 20));
        Assert.Equal(20, Read("a")?.currentPassXp);
        _driver.StepUntil(() => slow.IsCompleted, 5);
        // Without a forced refresh this gives what is remembered. The slow answer with 10 points
        // must not have replaced the 20.
        Assert.Equal(20, _driver.Ask(static _ => GetBattlePassDetailAsync("a", forceRefresh: false))?.currentPassXp);

        // The data has no "ok" of its own here. A missing one is no refusal, while false is.
        static string Told(int points) =>
            $$"""
                {
                    "ok":true,
                    "data":{
                        "season":{
                            "season":{"tiers":[{"tier":1}]},
                            "progress":{"currentExp":{{points}}}
                        }
                    }
                }
                """;
    }

    /// <summary>A mode without a kind of its own would be taken for points, too.</summary>
    [Fact]
    public void Only_one_mode_counts_points() =>
        Assert.Equal([PassMode.Xp], PassMode.All.Where(static mode => !UsesDerivedPassLevel(mode, "a")));

    /// <summary>
    /// Either sign is enough: a mode that contains the words, or an id that does, even if the mode
    /// says xp or nothing. The id may be written with or without the underscore.
    /// </summary>
    [Fact]
    public void A_pass_for_stages_is_known_by_its_mode_or_by_its_id()
    {
        Assert.True(IsStageClearPass("campaign_stage_clear", "chapter"));
        Assert.True(IsStageClearPass("xp", "my_StageClear_2"));
        Assert.True(IsStageClearPass("", "stage_clear_x"));
        Assert.False(IsStageClearPass("xp", "season"));
        Assert.False(IsStageClearPass("astra_level", "astra"));
    }

    /// <summary>The highest stage is counted from 0, and -1 stands for none.</summary>
    [Fact]
    public void Each_cleared_stage_is_a_level_up_to_the_last_one()
    {
        Assert.Equal(0, DeriveStageClearLevel(-1, maxLevel: 30));
        Assert.Equal(10, DeriveStageClearLevel(9, maxLevel: 30));
        // Stage 40 would make level 41, which is cut to the maximum.
        Assert.Equal(30, DeriveStageClearLevel(40, maxLevel: 30));
    }

    /// <summary>
    /// Optional parts appear only when they are set, so a wrongly read purchase, claim or level
    /// makes the line differ. Levels are told in the order PassService gives them, which shows
    /// whether they were sorted.
    /// </summary>
    static string Describe(BattlePassDetail pass)
    {
        List<string> told =
        [
            $"{pass.progressionMode} {pass.currentLevel}/{pass.maxLevel}",
            $"{pass.currentPassXp} points",
        ];
        if (pass.premiumPurchased)
            told.Add("special");
        if (pass.freeClaimedLevel > 0)
            told.Add($"taken {pass.freeClaimedLevel}");
        told.AddRange(
            pass.tiers.Select(static tier =>
                $"{tier.tier}: {tier.xpRequired}"
                + $"{string.Concat(tier.freeRewards.Select(static reward => $" {reward.type} x{reward.amount}"))}"
            )
        );
        if (GetReachedPassLevel(pass) is > 0 and var reached)
            told.Add($"reached {reached}");
        return string.Join(", ", told);
    }

    /// <summary>
    /// The refresh is forced so that a text just set by Answer is asked for, and not a pass that is
    /// remembered. The result is null if nothing is known of the pass.
    /// </summary>
    BattlePassDetail? Read(string pass) => _driver.Ask(_ => GetBattlePassDetailAsync(pass, forceRefresh: true));

    /// <summary>
    /// This replaces the whole dictionary, so only the function named last has a set answer.
    /// </summary>
    void Answer(string function, string text) =>
        _driver.Server.Instead = new Dictionary<string, string> { [function] = text };

    /// <summary>
    /// Counts from the start of the driver, so a test has to reckon with its earlier calls as well.
    /// </summary>
    int Asked(string function) => _driver.Server.Calls.Count(call => call.Function == function);
}
