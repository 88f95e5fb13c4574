using Engine;

/// <summary>All about one hero, for a player who thinks of summoning him.</summary>
public sealed class CharacterInfoPopupUI : PopupUI
{
    public required HeroStage stage;
    public required HeroDetails details;
    public required Button practiceButton;

    /// <summary>Null until the popup was prepared for a hero.</summary>
    public PlayerType? currentPlayerType { get; private set; }

    public void Prepare(PlayerType playerType) => currentPlayerType = playerType;

    /// <summary>
    /// Shows the hero only now: he steps into the light as soon as he is shown, and the player should see it.
    /// </summary>
    protected override void Shown()
    {
        if (currentPlayerType is { } hero)
            Show(hero);
        practiceButton.isPressable = true;
    }

    protected override void Created()
    {
        base.Created();
        practiceButton.Clicked += TryOut;
        stage.LampTapped += _ => details.BeginTabTransition(InfoTab.Blooming);
    }

    void Show(PlayerType hero)
    {
        int level = HeroSelection.LevelOf(hero);
        PlayerData record = DataManager.Instance.PlayerDB.GetPlayerByType(hero)!; // Each hero has a record.
        // The hero is shown as if he were won.
        stage.Show(record, 0, isWon: true, level);
        stage.ShowName(new CharacterInfoEntry(record), level);
        details.Show(hero);
        details.SetTab(InfoTab.Skill);
    }

    void TryOut()
    {
        if (currentPlayerType is not { } hero)
            return;
        // A player who came from a board of prizes comes back to it.
        DimensionBannerData? board = PopupCanvasManager.Instance.FindPopup<DimensionSummonPopupUI>()
            is { IsOpen: true } open
            ? open.CurrentBanner
            : null;
        GameManager game = GameManager.Instance;
        game.RequestEnterCharacterPractice(hero, CharacterPracticeReturnTarget.CharacterInfo, board, skinIndex: -1);
        practiceButton.isPressable = !game.onTransition;
    }
}
