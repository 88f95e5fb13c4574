using Engine;

/// <summary>A hero on a screen, alive, in any of his looks.</summary>
public sealed class WorldMapCharacterImageSet : Component
{
    public required FigureImage figure;

    /// <summary>The hero is drawn for a whole stage, and not for a small picture.</summary>
    public bool isLarge;

    /// <summary>Always shows the hero who plays, as he is dressed.</summary>
    public bool isPlayer;

    /// <summary>Stands there while no hero is shown.</summary>
    public Box? fallbackObject;

    /// <summary>The hero of the last <see cref="Setup"/>.</summary>
    public PlayerType SetupPlayerType { get; private set; } = PlayerType.Total;
    public int SetupSkinIndex { get; private set; }
    public bool HasSetupValue { get; private set; }

    public void Setup(PlayerType playerType, int skinIndex)
    {
        SetupPlayerType = playerType;
        SetupSkinIndex = Math.Max(0, skinIndex);
        HasSetupValue = true;
        Apply(SetupPlayerType, SetupSkinIndex);
    }

    /// <summary>Shows a hero in the look that the player has chosen for him.</summary>
    public void Apply(PlayerType playerType) =>
        Apply(playerType, SaveLoadDataManager.Instance.GetLocalSelectedSkinIndex(playerType));

    public void Apply(PlayerType playerType, int skinIndex)
    {
        PlayerData? hero = DataManager.Instance.PlayerDB.GetPlayerByType(playerType);
        Picture? picture = isLarge ? hero?.GetIllustration(skinIndex) : hero?.GetFigure(skinIndex);
        Show(picture);
    }

    /// <summary>Shows no hero.</summary>
    public void Clear() => Show(null);

    protected override void Enabled()
    {
        if (isPlayer)
            Apply(SaveLoadDataManager.Instance.Local.selectedPlayerType);
    }

    void Show(Picture? picture)
    {
        figure.Object.IsOn = picture is not null;
        fallbackObject?.Object.IsOn = picture is null;
        if (picture == figure.picture)
            return;
        figure.picture = picture;
        figure.Play(figure.clip);
    }
}
