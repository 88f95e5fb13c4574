using Engine;
using OutGame.Analytics;

/// <summary>
/// The entrance of the hidden mine. It shows the floor that the player has reached, what the rocks pay there, and his
/// pickaxes. There is nothing to choose or to pay.
/// </summary>
public sealed class HiddenMineDungeonEnterPopupUI : PopupUI
{
    const float HopSeconds = 0.4f,
        HopWay = -80,
        HopHeight = 36,
        FarAway = 0.45f,
        Light = 3,
        SignSeconds = 0.2f,
        SignAfterSeconds = 0.5f,
        SignDegrees = 4;

    public required Text floorText,
        rewardLevelText,
        nextText,
        shardText;
    public required Image levelFilling,
        likelyStone,
        nextStone;
    public required Button confirmButton,
        infoButton;
    public required HiddenMineRewardInfoPopupUI odds;
    public required WorldMapCharacterImageSet digger;

    /// <summary>The light at the end of the shaft, and the sign that the floor is written on.</summary>
    public required Box far,
        sign;

    /// <summary>By rarity.</summary>
    public required Picture[] stones;

    bool _isOnHisWay;
    int _shownFloor;

    static ModeEntryFlow Flow => Engine.Game.Own<ModeEntryFlow>();

    public override void GoBack()
    {
        if (odds.IsOpen)
            odds.Close();
        else
            base.GoBack();
    }

    protected override void Created()
    {
        base.Created();
        confirmButton.Authored += GoIn;
        infoButton.Authored += () =>
            odds.Open(MineRewards.Table, MineRewards.Table.GetRowForFloor(HiddenMineLocalState.FloorProgress).stage);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Flow.Changed += Refresh;
        HiddenMineLocalState.OnFloorProgressChanged += Refresh;
        digger.Apply(GameManager.Instance.currentPlayerType);
        Stand();
        Refresh();
    }

    protected override void Disabled()
    {
        Flow.Changed -= Refresh;
        HiddenMineLocalState.OnFloorProgressChanged -= Refresh;
        base.Disabled();
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        odds.Close();
        RetentionTelemetry.ReportContent(
            RetentionTelemetry.MapModeToContent(GameModeType.StoneDaily),
            RtContentPhase.Opened,
            $"{GameModeType.StoneDaily}".ToLowerInvariant(),
            dedup: RtDedup.Visit
        );
        HiddenMineLocalState.RequestSyncFromServer();
    }

    void Refresh()
    {
        int floors = HiddenMineLocalState.FloorProgress;
        HiddenMineRewardRow row = MineRewards.Table.GetRowForFloor(floors);
        int next = MineRewards.Table.GetNextStageRequiredFloor(row.stage);
        bool hasNext = next > floors;
        ShowFloor(HiddenMineLocalState.DisplayFloor);
        rewardLevelText.Show("UI_RewardLevel_Name", row.stage);
        levelFilling.filled = hasNext ? (floors - row.requiredFloor) / (float)(next - row.requiredFloor) : 1;
        if (hasNext)
            nextText.Show("UI_NextRewardUpgradeRemainingFloors_Format", next - floors);
        else
            nextText.Show("mine.best");
        int likely = BestLikely(row);
        (likelyStone.picture, nextStone.picture) = (stones[likely], stones[Math.Min(likely + 1, stones.Length - 1)]);
        shardText.Value = AnimatedCurrencyDisplay.FormatNumber(MineRewards.InRock(ItemIDType.StoneShard));
        confirmButton.isPressable = !Flow.IsUnderWay;
    }

    /// <summary>The sign turns over when the player is deeper than it showed last.</summary>
    void ShowFloor(int floor)
    {
        if (floor == _shownFloor)
            return;
        bool isDeeper = _shownFloor > 0 && floor > _shownFloor;
        _shownFloor = floor;
        Game.Tweens.Kill(sign);
        (sign.Object.LocalScale, sign.Object.LocalAngle) = (new(1), 0);
        if (isDeeper)
            Game.Tweens.Run(sign, SignSeconds, part =>
                {
                    sign.Object.LocalScale = new(1, MathF.Abs(1 - 2 * part));
                    sign.Object.LocalAngle = SignDegrees * MathF.Sin(part * MathF.Tau);
                })
                .After(SignAfterSeconds)
                .InRealTime()
                .AtHalf(Write);
        else
            Write();

        void Write() => floorText.WriteBy(() => MineMode.NameOf(_shownFloor));
    }

    /// <summary>The hero runs in, smaller with each hop, and the light of the shaft comes towards him.</summary>
    void GoIn()
    {
        if (_isOnHisWay)
            return;
        Box hero = digger.Object.Need<Box>();
        _isOnHisWay = true;
        digger.figure.Play("run");
        Game.Tweens.Run(hero, HopSeconds, part =>
            {
                hero.Shift = new(0, HopWay * part + HopHeight * MathF.Abs(MathF.Sin(part * MathF.Tau)));
                hero.Object.LocalScale = new(1 - (1 - FarAway) * part);
                far.Object.LocalScale = new(1 + Light * part * part);
            })
            .InRealTime()
            .OnCompleted(() =>
            {
                _isOnHisWay = false;
                // The player may have closed the screen meanwhile.
                if (IsOpen)
                    Enter().Watch("entering the hidden mine");
            });
    }

    /// <summary>The hero stands before the shaft, at first and when the way in was refused.</summary>
    void Stand()
    {
        _isOnHisWay = false;
        Box hero = digger.Object.Need<Box>();
        Game.Tweens.Kill(hero);
        hero.Shift = default;
        hero.Object.LocalScale = new(1);
        far.Object.LocalScale = new(1);
        digger.figure.Play("idle");
    }

    /// <summary>The rarest stone that is likely enough to be promised.</summary>
    static int BestLikely(HiddenMineRewardRow row)
    {
        const float LeastPercent = 5;
        for (ItemRarity rarity = ItemRarity.Mythic; rarity > ItemRarity.Common; rarity--)
            if (row.GetPercent(rarity) >= LeastPercent)
                return (int)rarity;
        return 0;
    }

    async Task Enter()
    {
        if (await Flow.Enter(new(new() { mode = GameModeType.StoneDaily }, Level: 1)))
        {
            // Until the cover closes this screen.
            IsBusy = true;
        }
        else if (IsAlive)
            Stand();
    }
}
