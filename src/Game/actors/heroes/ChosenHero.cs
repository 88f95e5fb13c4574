/// <summary>Which hero the player has chosen on this device, and which skin each hero wears.</summary>
public sealed class ChosenHero(SaveLoadDataManager save)
{
    public PlayerType Type => save.Local.selectedPlayerType;

    public void Choose(PlayerType type)
    {
        PlayerType hero = HeroRecords.Clamp(type);
        save.Player1.playerType = hero;
        save.Player1.playerId = HeroRecords.IdOf(hero);
        save.Runtime.player1.playerType = hero;
        save.Local.selectedPlayerType = hero;
        save.SaveAccountSoon();
    }

    /// <summary>A look that was chosen may have been lost since: see <see cref="HeroTemplates"/>.</summary>
    public int SkinOf(PlayerType type) =>
        save.Local.characterSkinSelections.Find(skin => skin.type == HeroRecords.Clamp(type))?.selectedSkinIndex ?? 0;

    public void Dress(PlayerType type, int skin)
    {
        PlayerType hero = HeroRecords.Clamp(type);
        List<CharacterSkinSelectionLocalSave> all = save.Local.characterSkinSelections;
        CharacterSkinSelectionLocalSave? known = all.Find(one => one.type == hero);
        if (known is null)
        {
            known = new() { type = hero };
            all.Add(known);
        }
        known.selectedSkinIndex = Math.Max(0, skin);
        save.SaveAccountSoon();
    }
}
