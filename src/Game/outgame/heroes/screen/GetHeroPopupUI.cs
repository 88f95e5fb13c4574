/*
 * Fills the popup in a single call to Prepare, where the skin index picks the occasion: 0
 * announces the hero himself, with his stars, and a higher one announces a costume.
 */
using Engine;

/// <summary>Celebrates a new hero, or a hero in new clothes.</summary>
public sealed class GetHeroPopupUI : PopupUI
{
    public required Box starRow;
    public required Text titleText,
        nameText,
        subNameText;
    public required WorldMapCharacterImageSet characterImageSet;

    /// <summary>
    /// Stays Total until Prepare is first called.
    /// </summary>
    public PlayerType CurrentPlayerType { get; private set; } = PlayerType.Total;
    public int CurrentSkinIndex { get; private set; }

    public void Prepare(PlayerType playerType, int skinIndex)
    {
        CurrentPlayerType = playerType;
        // A negative index counts as 0, so -1 also announces the hero. The steps below must read
        // the property, not the raw parameter.
        CurrentSkinIndex = Math.Max(0, skinIndex);
        PlayerData hero = DataManager.Instance.PlayerDB.GetPlayerByType(playerType)!; // Each hero has a record.
        var entry = new CharacterInfoEntry(hero);
        starRow.Object.IsOn = CurrentSkinIndex == 0;
        CharacterCardVisuals.ApplyStarVisuals(starRow.Object, hero.starGrade);
        titleText.Show(CurrentSkinIndex == 0 ? "UI_AcquireHero_Name" : "UI_AcquireCostume_Name");
        nameText.Show(entry.displayName);
        // A look without a title falls back to the hero's own sub-name, which also depends on his
        // breakthrough level.
        if (hero.GetSkinTitle(CurrentSkinIndex) is { } title)
            subNameText.Show(title.Name);
        else
            CharacterSubNameLocalization.ApplyTo(subNameText, entry, HeroSelection.LevelOf(CurrentPlayerType));
        characterImageSet.Apply(CurrentPlayerType, CurrentSkinIndex);
    }
}
