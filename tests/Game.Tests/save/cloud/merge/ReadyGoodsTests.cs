using Xunit;

/// <summary>
/// Two devices have had the health that he has bought for his next run, and he may have played on with either. What
/// lies ready is the same whichever save goes on.
/// </summary>
public sealed class ReadyGoodsTests : IDisposable
{
    readonly SavedGame _game = new SavedGame().Load();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// First the place, then what lies ready there. In a run and on its result those are the goods that it uses up, and
    /// what waits beside them comes after a plus.
    /// </summary>
    [Theory]
    [InlineData("camp health", "camp health", "health")]
    [InlineData("camp health", "camp", "")]
    [InlineData("camp health", "camp attack", "attack")]
    [InlineData("camp health", "run health", "")]
    [InlineData("camp health", "result health", "")]
    [InlineData("camp health", "run health + attack", "attack")]
    [InlineData("camp health", "challenge health", "health")]
    [InlineData("camp", "run health", "")]
    [InlineData("camp", "run health + attack", "attack")]
    [InlineData("camp", "challenge health", "")]
    [InlineData("camp attack", "run health", "attack")]
    [InlineData("camp attack", "result health", "attack")]
    [InlineData("camp attack", "challenge health", "attack")]
    [InlineData("run health", "run health", "")]
    [InlineData("run health", "run health + attack", "attack")]
    [InlineData("run health", "challenge health", "")]
    [InlineData("run health", "challenge attack", "attack")]
    [InlineData("run health + attack", "challenge health", "attack")]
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

    /// <summary>Blessings that were paid for stay from both devices, but not the rest.</summary>
    [Theory]
    [InlineData("camp attack", "camp defence", "attack")]
    [InlineData("camp defence", "camp attack", "defence")]
    [InlineData("camp attack", "run health + defence", "attack")]
    [InlineData("run health + attack", "camp defence", "attack")]
    public void If_both_devices_have_new_goods_those_count_where_he_is_now(string here, string there, string ready)
    {
        Assert.Equal(ready, Ready(Merge(here, there)));
        Assert.Equal(ready, Ready(Skip(here, there)));
    }

    static ActiveRunData Merge(string here, string there) =>
        SaveMerge
            .MergeIncomingSnapshotWithAuthorityGuard(Read("here", here), Read("there", there), keepsRunEnd: true)
            .activeRun;

    ActiveRunData Skip(string here, string there)
    {
        _game.Save.RestoreGameDataSnapshot(Read("here", here), validate: false);
        var pulled = new PulledSave(_game.Save, "", default, Read("there", there))
        {
            IsStrangers = false,
            Answer = new(),
            Problem = null,
        };
        return new SkipCopy().JoinForServer(pulled).activeRun;
    }

    static GameSaveData Read(string device, string state)
    {
        string[] parts = state.Split(" + ");
        string place = parts[0].Split(' ')[0],
            waiting = parts.ElementAtOrDefault(1) ?? "";
        GameSaveData save = NewSave.Create();
        ActiveRunData run = save.activeRun;
        run.runInProgress = place is "run" or "challenge";
        run.progress.gameMode = place == "challenge" ? GameModeType.Classic : GameModeType.Normal;
        run.progress.currentStage = place == "camp" ? StageType.Camp : StageType.Prison;
        run.inventory = Goods(parts[0]);
        run.boughtForLater = Goods(waiting);
        // The health is used up by the second run. Whatever else lies ready was bought after that.
        bool isBeforeRun = parts[0].Contains("health") && waiting == "";
        save.local.runCount = save.local.normalRunCount = place is "camp" or "challenge" && isBeforeRun ? 1 : 2;
        string goods = Fingerprint.Of(waiting == "" ? run.inventory : run.boughtForLater);
        save.local.serverCopy = new()
        {
            device = device,
            number = 1,
            earlier = ["both/1"],
            run = isBeforeRun ? $"place both/1 n1/{goods}" : $"place {device}/1 n2/{goods}",
        };
        return save;
    }

    static RunInventory Goods(string words) =>
        new()
        {
            karmaShopPermHp = words.Contains("health") ? 2 : 0,
            karmaShopPermAttack = words.Contains("attack") ? 1 : 0,
            karmaShopPermDefence = words.Contains("defence") ? 1 : 0,
        };

    static string Ready(ActiveRunData run)
    {
        bool isAway = run.progress is not { currentStage: StageType.Camp } and { gameMode: GameModeType.Normal };
        RunInventory ready = isAway ? run.boughtForLater : run.inventory;
        return string.Concat(
            ready.karmaShopPermHp > 0 ? "health" : "",
            ready.karmaShopPermAttack > 0 ? "attack" : "",
            ready.karmaShopPermDefence > 0 ? "defence" : ""
        );
    }
}
