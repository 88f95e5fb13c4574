using Engine;

/// <summary>
/// The list of all gifts, along a long stalk. It opens at the player's own level, and a button leads back there.
/// </summary>
public sealed class AstraPreview : Component
{
    const float OpenSeconds = 0.35f,
        ReturnSeconds = 0.25f,
        Far = 800,
        Closer = 1.25f;
    const int Levels = AstraLevels.ForGift;

    public required Rows list;
    public required Box content,
        ahead,
        done,
        glow,
        climber;
    public required FigureImage hero;
    public required Button closeButton,
        jump;
    public required Text title;
    public required AstraGuide paper;

    /// <summary>How far from the stalk the gifts grow, as the file of their row says.</summary>
    public float side = 250;

    readonly List<int> _gifts = [];
    int _level;

    float View => list.Object.Need<Box>().Size.Y;

    public void Open(AstraPopupController owner)
    {
        AstraManager astra = AstraManager.Instance;
        _level = astra.TotalLevel;
        hero.picture = owner.stalk.hero.picture;
        paper.Object.IsOn = false;
        title.Show("seeds.all_gifts", astra.RewardTable.Count);
        _gifts.Clear();
        for (int gift = AstraManager.MaxTotalLevel / Levels; gift > 0; gift--)
            _gifts.Add(gift);
        list.Show(_gifts, (AstraGiftRow row, int gift) => row.Show(gift, owner.ShowGuidePopupForRewardIndex));
        Object.IsOn = true;
        content.LayoutNow();
        float all = content.Size.Y,
            own = PlaceOf(_level);
        done.size.Y = all - own;
        ahead.size.Y = own;
        glow.Object.IsOn = astra.GetNextRewardEntryForDisplay() is not null;
        int goal = astra.GetNextGoalDisplayLevel();
        glow.Shift = new(goal / Levels % 2 == 1 ? side : -side, -PlaceOf(goal));
        Return(0);
        Appear();
    }

    public void Close() => Object.IsOn = false;

    /// <summary>Fades the list in while it shrinks, as if the player stepped back to see more of the stalk.</summary>
    void Appear()
    {
        Group group = Object.Need<Group>();
        group.alpha = 0;
        Game.Tweens.ValueTo(group, () => group.alpha, alpha => group.alpha = alpha, 1, OpenSeconds / 2);
        Object.LocalScale = new(Closer);
        Object.ScaleTo(1, OpenSeconds);
    }

    protected override void Created()
    {
        closeButton.Authored += Close;
        jump.Authored += () => Return(ReturnSeconds);
    }

    protected override void LateUpdate()
    {
        float own = PlaceOf(_level),
            seen = content.Shift.Y,
            away = own - seen - View / 2;
        climber.Shift = new(0, seen - own);
        jump.Object.IsOn = Math.Abs(away) > Far;
        // The button is an arrow that points to the player's level.
        jump.Object.LocalAngle = away > 0 ? 180 : 0;
    }

    void Return(float seconds) => list.Object.Need<ScrollView>().MoveTo(new(0, PlaceOf(_level) - View / 2), seconds);

    /// <summary>How far a level lies below the top of the list.</summary>
    float PlaceOf(int level) => list.padding.Top + list.RowSize.Y * (_gifts.Count + 0.5f - (float)level / Levels);
}
