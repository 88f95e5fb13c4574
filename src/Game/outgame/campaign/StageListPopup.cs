using Engine;

/// <summary>The stages that the player may begin, the newest first. The one with the tick is entered.</summary>
public sealed class StageListPopup : PopupUI
{
    public required Rows stages;
    public required Text price;
    public required Button enter;

    /// <summary>Of the panel, and of what lies around the stages. With few of them it is lower.</summary>
    public float mostHeight = 1240, otherHeight = 432, rowHeight = 172;

    Action<CampaignStageRoute>? _onEnter;
    List<int> _open = [];
    int _chosen;

    public void Ask(Action<CampaignStageRoute> onEnter)
    {
        if (StageManager.Instance is not { } manager) return;
        _onEnter = onEnter;
        _open = manager.GetSelectableNormalStageIndices();
        _open.Reverse();
        _chosen = _open.FirstOrDefault();
        price.Show("stages.price", RunEntry.Price, UserCurrencyManager.Instance?.Satiety ?? 0);
        if (contentRoot is { } panel) panel.size.Y = Math.Min(mostHeight, otherHeight + rowHeight * _open.Count);
        Open();
        stages.Show(_open, (StageListRow row, int index) => row.Show(index, index == _chosen, () => Choose(index)));
        stages.GoTo(0);
    }

    protected override void Created()
    {
        base.Created();
        enter.Clicked += Enter;
    }

    void Choose(int index)
    {
        _chosen = index;
        stages.Refresh();
    }

    void Enter()
    {
        Close();
        _onEnter?.Invoke(new() { chapterId = StageManager.FirstChapterId, difficulty = CampaignDifficulty.Normal, stageIndex = _chosen });
    }
}
