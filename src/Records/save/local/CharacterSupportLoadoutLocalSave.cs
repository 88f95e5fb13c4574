/// <summary>The heroes that support another one.</summary>
public sealed class CharacterSupportLoadoutLocalSave
{
    public PlayerType ownerType;
    /// <summary>
    /// Each slot has such a flag because its type can't be null: an empty slot would otherwise look
    /// like the hero with number 0.
    /// </summary>
    public bool passiveSlot1Assigned;
    public PlayerType passiveSlot1Type;
    public int passiveSlot1SkinIndex;
    public bool passiveSlot2Assigned;
    public PlayerType passiveSlot2Type;
    public int passiveSlot2SkinIndex;
    public bool activeSlotAssigned;
    public PlayerType activeSlotType;
    public int activeSlotSkinIndex;
}
