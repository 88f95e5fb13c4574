/// <summary>The skin that a hero wears.</summary>
public sealed class CharacterSkinSelectionLocalSave
{
    public PlayerType type;
    public int selectedSkinIndex;
}
