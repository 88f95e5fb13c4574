using System.Reflection;
using Xunit;

/// <summary>
/// Two devices have had the health, the stone and the blessing that he has bought for his next run, and he may have
/// played on with either. What lies ready is the same whichever save goes on.
/// </summary>
public sealed class ReadyThingsTests : IDisposable
{
    const int Blessing = 7;

    readonly SavedGame _game = new SavedGame().Load();

    /// <summary>The slot on which a stone of resonance lies.</summary>
    const int StoneSlot = 4;

    /// <summary>What lay ready in the copy that both devices have had.</summary>
    string _copied = "camp health stone blessing";

    public void Dispose() => _game.Dispose();

    /// <summary>New goods count before all others, and what is used up on either device doesn't come back.</summary>
    [Theory]
    [InlineData(ReadyState.New, ReadyState.New, true)]
    [InlineData(ReadyState.New, ReadyState.Shared, true)]
    [InlineData(ReadyState.New, ReadyState.None, true)]
    [InlineData(ReadyState.Shared, ReadyState.New, false)]
    [InlineData(ReadyState.Shared, ReadyState.None, false)]
    [InlineData(ReadyState.None, ReadyState.New, false)]
    [InlineData(ReadyState.None, ReadyState.Shared, true)]
    public void Goods_lie_ready_until_a_run_on_either_device(ReadyState here, ReadyState there, bool areFromHere)
    {
        Assert.Equal(areFromHere, ReadyThings.IsReplaced(own: there, others: here, isHere: false));
        Assert.Equal(!areFromHere, ReadyThings.IsReplaced(own: here, others: there, isHere: true));
    }

    /// <summary>
    /// First the place, then what lies ready there. In a run and on its result those are the goods that it uses up, and
    /// what waits beside them comes after a plus. A star is a run that he has had since the copy.
    /// </summary>
    [Theory]
    [InlineData("camp health", "camp health", "health")]
    [InlineData("camp health", "camp *", "")]
    [InlineData("camp health", "camp * health", "health")]
    [InlineData("camp health", "camp * attack", "attack")]
    [InlineData("camp health", "run health", "")]
    [InlineData("camp health", "result health", "")]
    [InlineData("camp health", "run health + attack", "attack")]
    [InlineData("camp health", "challenge health", "health")]
    [InlineData("camp *", "run health", "")]
    [InlineData("camp *", "run health + attack", "attack")]
    [InlineData("camp *", "challenge health", "")]
    [InlineData("camp * attack", "run health", "attack")]
    [InlineData("camp * attack", "result health", "attack")]
    [InlineData("camp * attack", "challenge health", "attack")]
    [InlineData("run health", "run health", "")]
    [InlineData("run health", "run health + attack", "attack")]
    [InlineData("run health", "challenge health", "")]
    [InlineData("run health", "challenge * attack", "attack")]
    [InlineData("run health + attack", "challenge health", "attack")]
    [InlineData("camp stone", "camp stone", "stone")]
    [InlineData("camp stone", "camp bought stone", "stone")]
    [InlineData("camp stone", "camp *", "")]
    [InlineData("camp *", "camp * stone", "stone")]
    [InlineData("camp stone", "run stone", "")]
    [InlineData("camp stone", "result stone", "")]
    [InlineData("camp stone", "challenge stone", "stone")]
    [InlineData("camp *", "challenge stone", "")]
    [InlineData("camp * stone", "run health", "stone")]
    [InlineData("camp * stone", "run stone + attack", "attack stone")]
    [InlineData("camp * stone", "challenge health", "stone")]
    [InlineData("camp * attack", "camp * bought stone", "attack stone")]
    [InlineData("camp blessing", "camp * blessing", "blessing")]
    [InlineData("camp blessing", "camp", "")]
    [InlineData("camp blessing", "run", "")]
    [InlineData("run blessing", "camp * attack blessing", "attack blessing")]
    public void What_was_bought_is_never_lost_and_what_was_used_up_does_not_come_back(
        string one,
        string other,
        string ready
    )
    {
        foreach ((string here, string there) in ((string, string)[])[(one, other), (other, one)])
        {
            Assert.Equal($"{there} comes here: {ready}", $"{there} comes here: {Ready(Merge(here, there))}");
            Assert.Equal($"{here} stays: {ready}", $"{here} stays: {Ready(Skip(here, there))}");
        }
    }

    /// <summary>
    /// All but the shield of this session, which is no purchase for the next run. The table below has the curses that
    /// holy water has lifted, since they belong to a board.
    /// </summary>
    [Fact]
    public void Each_thing_that_is_bought_comes_along_from_wherever_he_is_to_wherever_he_is()
    {
        FieldInfo[] goods =
        [
            .. typeof(RunInventory)
                .GetFields()
                .Where(static field =>
                    field.Name.StartsWith("karmaShop", StringComparison.Ordinal)
                    && field.Name
                        is not nameof(RunInventory.karmaShopSessionShieldAmount)
                            and not nameof(RunInventory.karmaShopSessionCursesRemovedCount)
                ),
        ];
        string[] places = ["camp *", "run", "result", "challenge *"];
        foreach (FieldInfo field in goods)
        foreach (string from in places)
        foreach (string to in places)
        {
            GameSaveData here = Buy(Begin("here", from), field),
                there = Begin("there", to);
            new SaveMerge(here, there).IntoThere(keepsRunEnd: true);
            Assert.Equal($"{field.Name} {to} comes to {from}: 1", $"{field.Name} {to} comes to {from}: {Count(there)}");
            here = Begin("here", to);
            new SaveMerge(here, Buy(Begin("there", from), field)).IntoHere();
            Assert.Equal($"{field.Name} {to} stays: 1", $"{field.Name} {to} stays: {Count(here)}");
            // Also home from a run of this game.
            var home = new RunInventory();
            ReadyInventory.Copy(ReadyInventory.Of(here.activeRun), home);
            Assert.Equal($"{field.Name}: 1", $"{field.Name}: {field.GetValue(home)}");

            object Count(GameSaveData save) => field.GetValue(ReadyInventory.Of(save.activeRun));
        }

        static GameSaveData Buy(GameSaveData save, FieldInfo field)
        {
            field.SetValue(ReadyInventory.Of(save.activeRun), 1);
            return save;
        }
    }

    /// <summary>Blessings that were paid for stay from both devices, but not the rest.</summary>
    [Theory]
    [InlineData("camp * attack", "camp * defence", "attack")]
    [InlineData("camp * defence", "camp * attack", "defence")]
    [InlineData("camp * attack", "run health + defence", "attack")]
    [InlineData("run health + attack", "camp * defence", "attack")]
    public void If_both_devices_have_new_goods_those_count_where_he_is_now(string here, string there, string ready)
    {
        Assert.Equal(ready, Ready(Merge(here, there)));
        Assert.Equal(ready, Ready(Skip(here, there)));
    }

    /// <summary>
    /// Where it says "lifted", holy water has lifted a curse of that camp. Each board has three, and none may come
    /// under a stone, or that would be destroyed.
    /// </summary>
    [Theory]
    [InlineData("camp * lifted", "camp *")]
    [InlineData("camp lifted attack", "camp lifted")]
    [InlineData("camp lifted", "camp lifted stone")]
    [InlineData("camp * lifted stone", "camp *")]
    [InlineData("camp * lifted", "camp * stone")]
    [InlineData("camp * lifted", "run health")]
    [InlineData("camp * lifted", "challenge")]
    [InlineData("camp", "challenge lifted attack")]
    [InlineData("camp lifted", "challenge lifted attack")]
    public void Holy_water_lifts_its_curse_once_on_whichever_board(string one, string other)
    {
        _copied = "camp lifted";
        foreach ((string here, string there) in ((string, string)[])[(one, other), (other, one)])
        {
            Assert.Equal($"{there} comes here: 1", $"{there} comes here: {Lifted(Merge(here, there))}");
            Assert.Equal($"{here} stays: 1", $"{here} stays: {Lifted(Skip(here, there))}");
        }
    }

    ActiveRunData Merge(string here, string there) =>
        new SaveMerge(Begin("here", here), Begin("there", there)).IntoThere(keepsRunEnd: true).activeRun;

    ActiveRunData Skip(string here, string there)
    {
        GameSaveData played = Begin("here", here);
        new SaveMerge(played, Begin("there", there)).IntoHere();
        return played.activeRun;
    }

    GameSaveData Begin(string device, string state)
    {
        bool isAfterRun = state.Contains('*') || state.StartsWith("run") || state.StartsWith("result");
        GameSaveData save = Read(state, isAfterRun ? 2 : 1),
            copied = Read(_copied, runs: 1);
        save.local.serverCopy = new()
        {
            device = device,
            number = 1,
            earlier = ["both/1"],
            run = $"{new NewestCopy(CopiedPlace.Of(copied.activeRun), CopiedThings.Of(copied), "both/1")}",
        };
        return save;
    }

    static GameSaveData Read(string state, int runs)
    {
        string[] parts = state.Split(" + ");
        string place = parts[0].Split(' ')[0];
        GameSaveData save = NewSave.Create();
        save.local.runCount = save.local.normalRunCount = runs;
        ActiveRunData run = save.activeRun;
        run.runInProgress = place is "run" or "challenge";
        run.progress.gameMode = place == "challenge" ? GameModeType.Classic : GameModeType.Normal;
        run.progress.currentStage = place == "camp" ? StageType.Camp : StageType.Prison;
        run.inventory = Bought(parts[0]);
        run.boughtForLater = Bought(parts.ElementAtOrDefault(1) ?? "");
        if (state.Contains("blessing"))
            run.progress.paidCampPriorityBlessItemIds = [Blessing];
        // He has laid a stone that isn't only bought.
        bool isLaid = state.Contains("stone") && !state.Contains("bought");
        run.progress.campBlessSeed = run.progress.campRunStartBlessSeed = isLaid ? 2 : 1;
        bool[] cursed = run.progress.campRunStartCursedSlots3x3;
        cursed[0] = !state.Contains("lifted");
        cursed[1] = cursed[isLaid ? 2 : StoneSlot] = true;
        run.player.cursedSlots3x3 = [.. cursed];
        if (!isLaid)
            return save;
        run.player.bingoBoard3x3[StoneSlot] = "stone";
        List<BlessSaveData> stones = [new() { instanceId = "stone", itemId = (int)ItemIDType.ResonanceStoneChance }];
        if (place == "challenge")
            run.progress.campHubBingoPlacement = new() { resonanceBlessings = stones };
        else
            run.player.ownedBlessings = stones;
        return save;
    }

    static RunInventory Bought(string words) =>
        new()
        {
            karmaShopPermHp = words.Contains("health") ? 2 : 0,
            karmaShopPermAttack = words.Contains("attack") ? 1 : 0,
            karmaShopPermDefence = words.Contains("defence") ? 1 : 0,
            karmaShopPendingResonanceStones = words.Contains("bought stone") ? 1 : 0,
            karmaShopSessionCursesRemovedCount = words.Contains("lifted") ? 1 : 0,
        };

    /// <summary>How many curses fewer the next run has.</summary>
    static int Lifted(ActiveRunData run)
    {
        int waiting = ReadyInventory.Of(run).karmaShopPendingCurseRemovals;
        if (ReadyInventory.Of(run) != run.inventory)
            return waiting;
        bool[] cursed = run.progress.campRunStartCursedSlots3x3;
        Assert.False(cursed[StoneSlot] && run.player.bingoBoard3x3[StoneSlot] == "stone");
        return waiting + 3 - cursed.Count(static isCursed => isCursed);
    }

    static string Ready(ActiveRunData run)
    {
        RunInventory ready = ReadyInventory.Of(run);
        List<string> words = [];
        if (ready.karmaShopPermHp > 0)
            words.Add("health");
        if (ready.karmaShopPermAttack > 0)
            words.Add("attack");
        if (ready.karmaShopPermDefence > 0)
            words.Add("defence");
        words.AddRange(Enumerable.Repeat("stone", BoughtStones.Count(ready, run)));
        if (run.progress.paidCampPriorityBlessItemIds.Count > 0)
            words.Add("blessing");
        return string.Join(' ', words);
    }
}
