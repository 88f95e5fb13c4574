using Engine;
using static EventModeData;

/// <summary>The way into the hidden mine: how deep it is by now, what its rocks pay there, and how much there is to dig with.</summary>
public sealed class HiddenMineDungeonEnterPopupUI : DoubleEntryConfirmPopupUI
{
    const float HopSeconds = 0.4f, HopWay = 230, FarAway = 0.45f;

    public required Text floorText, rewardLevelText, nextText, shardText, pickaxeText, timeText;
    public required Image levelFilling, likelyStone, nextStone;
    public required Button infoButton;
    public required HiddenMineRewardInfoPopupUI odds;
    public required WorldMapCharacterImageSet digger;

    /// <summary>By rarity.</summary>
    public required Picture[] stones;
    public Color noPickaxeColor = Color.Parse("#ff9a8a");

    Color? _pickaxeColor;
    int _shownSeconds = int.MinValue;

    protected override bool SupportsClassicContinueSection => false;

    public override void Open(GameModeType mode)
    {
        base.Open(GameModeType.StoneDaily);
        ReadServer().Watch("reading the hidden mine");
    }

    public override void Open(ModeBannerEntry entry)
    {
        entry.mode = GameModeType.StoneDaily;
        base.Open(entry);
        ReadServer().Watch("reading the hidden mine");
    }

    protected override void Created()
    {
        _pickaxeColor = pickaxeText.color;
        base.Created();
        infoButton.Authored += () => odds.Open(StoneFind.Table, StoneFind.Table.GetRowForFloor(HiddenMineLocalState.FloorProgress).stage);
    }

    protected override void Enabled()
    {
        base.Enabled();
        HiddenMineLocalState.OnGoldenPickaxeChanged += ShowPickaxes;
        digger.Apply(GameManager.InstanceOrNone?.currentPlayerType ?? PlayerType.Warrior);
        Stand();
    }

    protected override void Disabled()
    {
        HiddenMineLocalState.OnGoldenPickaxeChanged -= ShowPickaxes;
        base.Disabled();
    }

    protected override void Update()
    {
        base.Update();
        ShowTime();
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        odds.Close();
    }

    public override void GoBack()
    {
        if (odds.IsOpen) odds.Close();
        else base.GoBack();
    }

    protected override void RefreshRewardSlots() { }

    protected override void RefreshSpecialDungeonEntryButtons()
    {
        int floors = HiddenMineLocalState.FloorProgress;
        HiddenMineRewardRow row = StoneFind.Table.GetRowForFloor(floors);
        int next = StoneFind.Table.GetNextStageRequiredFloor(row.stage);
        floorText.Value = $"B{HiddenMineLocalState.DisplayFloor}F";
        rewardLevelText.Show("UI_RewardLevel_Name", row.stage);
        levelFilling.filled = next > row.requiredFloor ? Math.Clamp((floors - row.requiredFloor) / (float)(next - row.requiredFloor), 0, 1) : 1;
        if (next > floors) nextText.Show("UI_NextRewardUpgradeRemainingFloors_Format", next - floors);
        else nextText.Show("mine.best");
        int likely = BestLikely(row);
        (likelyStone.picture, nextStone.picture) = (stones[likely], stones[Math.Min(likely + 1, stones.Length - 1)]);
        shardText.Value = $"{row.InRock(ItemIDType.StoneShard)}";
        confirmButton.isPressable = !IsProcessingConfirm;
        ShowPickaxes(HiddenMineLocalState.GoldenPickaxe);
    }

    protected override void OnConfirmClicked()
    {
        if (IsProcessingConfirm) return;
        if (digger.Object.Get<Box>() is { } hero)
        {
            digger.figure.Play("run");
            Game.Tweens.Kill(hero);
            // In, and smaller with each step.
            Game.Tweens.Run(hero, HopSeconds, part => (hero.Shift, hero.Object.LocalScale) = (new(0, HopWay * part + 40 * MathF.Abs(MathF.Sin(part * MathF.Tau))), new(1 - (1 - FarAway) * part))).With(Ease.OutQuad).InRealTime();
        }
        base.OnConfirmClicked();
    }

    /// <summary>He is still here when the way in was refused.</summary>
    void Stand()
    {
        if (digger.Object.Get<Box>() is not { } hero) return;
        Game.Tweens.Kill(hero);
        (hero.Shift, hero.Object.LocalScale) = (default, new(1));
        digger.figure.Play("idle");
    }

    /// <summary>The rarest stone that isn't mere luck.</summary>
    static int BestLikely(HiddenMineRewardRow row)
    {
        const float LeastPercent = 5;
        for (ItemRarity rarity = ItemRarity.Mythic; rarity > ItemRarity.Common; rarity--)
            if (row.GetPercent(rarity) >= LeastPercent) return (int)rarity;
        return 0;
    }

    void ShowPickaxes(int count)
    {
        (pickaxeText.Value, pickaxeText.color) = ($"{count}/{HiddenMineLocalState.MaxGoldenPickaxe}", count > 0 ? _pickaxeColor : noPickaxeColor);
        _shownSeconds = int.MinValue;
        ShowTime();
    }

    void ShowTime()
    {
        HiddenMineLocalState.TryRefreshPickaxeWhenRegenTimerExpires();
        int seconds = HiddenMineLocalState.GoldenPickaxe >= HiddenMineLocalState.MaxGoldenPickaxe ? -1 : (int)MathF.Ceiling(HiddenMineLocalState.RemainingRegenTime);
        if (seconds == _shownSeconds) return;
        _shownSeconds = seconds;
        timeText.Value = seconds < 0 ? "" : $"{seconds / 60:D2}:{seconds % 60:D2}";
    }

    async Task ReadServer()
    {
        await HiddenMineLocalState.SyncFromServerAsync();
        if (IsAlive && IsOpen) Refresh();
    }
}
