using Engine;

/// <summary>Celebrates a new hero, or a hero in new clothes.</summary>
public sealed class GetHeroPopupUI : PopupUI
{
    public required Box starRow;
    public required Text titleText,
        nameText,
        subNameText;
    public required WorldMapCharacterImageSet characterImageSet;

    public PlayerType CurrentPlayerType { get; private set; } = PlayerType.Total;
    public int CurrentSkinIndex { get; private set; }

    public void Prepare(PlayerType playerType, int skinIndex)
    {
        CurrentPlayerType = playerType;
        CurrentSkinIndex = Math.Max(0, skinIndex);
        PlayerDatabase heroes = DataManager.Instance.PlayerDB;
        PlayerData? hero = heroes.GetPlayerByType(CurrentPlayerType);
        CharacterInfoEntry? entry = heroes.characterStringDatabase.GetEntry(CurrentPlayerType);
        starRow.Object.IsOn = CurrentSkinIndex == 0;
        CharacterCardVisuals.ApplyStarVisuals(starRow.Object, heroes.GetStarGrade(CurrentPlayerType));
        titleText.Show(CurrentSkinIndex == 0 ? "UI_AcquireHero_Name" : "UI_AcquireCostume_Name");
        HeroWords.ShowName(nameText, entry);
        if (
            PaidCostumeDisplayUtil.IsPaidCostumeSkinIndex(hero, CurrentSkinIndex)
            && PaidCostumeDisplayUtil.TryGetPaidCostumeThemeKey(CurrentPlayerType, out string theme)
        )
            subNameText.Show(theme);
        else
            CharacterSubNameLocalization.ApplyTo(
                subNameText,
                entry,
                CharacterSelectUIController.LevelOf(CurrentPlayerType)
            );
        characterImageSet.Apply(CurrentPlayerType, CurrentSkinIndex);
    }
}
