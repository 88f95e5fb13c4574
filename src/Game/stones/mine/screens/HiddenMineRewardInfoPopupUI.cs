using Engine;

/// <summary>
/// Shows how likely each stone is, level by level. While it is open, it takes the place of the rewards at the entrance
/// of the mine.
/// </summary>
public sealed class HiddenMineRewardInfoPopupUI : Component
{
    const float SlideSeconds = 0.2f,
        Way = 1080;

    public required SteppedValue stage;

    /// <summary>From the most common stone on.</summary>
    public required Text[] chances;
    public required Box panel;

    /// <summary>Hidden while the panel is open.</summary>
    public required Box rewardPanel;

    /// <summary>Lies all around the panel. A tap on it closes the panel.</summary>
    public required Button beside;

    HiddenMineRewardTable _table = null!; // Open sets it.
    int _stage = 1;

    public bool IsOpen => panel.Object.IsOn;

    public void Open(HiddenMineRewardTable table, int currentStage)
    {
        (_table, _stage) = (table, Math.Clamp(currentStage, 1, table.GetMaxStage()));
        Show(true);
        Refresh();
        Game.Tweens.Run(panel, SlideSeconds, part => panel.Shift = new(Way * (1 - part), 0))
            .With(Ease.OutCubic)
            .InRealTime();
    }

    public void Close() => Show(false);

    protected override void Created()
    {
        beside.Clicked += Close;
        stage.Stepped += by =>
        {
            _stage += by;
            Refresh();
            stage.Slide(by);
        };
    }

    void Show(bool isShown)
    {
        panel.Object.IsOn = isShown;
        beside.Object.IsOn = isShown;
        rewardPanel.Object.IsOn = !isShown;
    }

    void Refresh()
    {
        stage.value.Show("UI_RewardLevel_Name", _stage);
        stage.Offer(_stage > 1, _stage < _table.GetMaxStage());
        HiddenMineRewardRow row = _table.GetRowByStage(_stage);
        for (int i = 0; i < chances.Length; i++)
            chances[i].Value = string.Create(Texts.Writing, $"{row.GetPercent((ItemRarity)i):0.##}{Texts.Percent}");
    }
}
