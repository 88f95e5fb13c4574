/// <summary>A hero and its skins. Skin 0 is the hero's own look, skin 1 the first of <see cref="skins"/>.</summary>
public sealed class PlayerData
{
    public required PlayerType playerType;
    public required string playerName;
    public int starGrade = 3;
    public bool showIllustration;
    public string? illustration;
    public required string slotIcon;
    public string? fragmentIcon;
    public required string prefab;
    public List<PlayerSkinData> skins = [];

    public string? GetDisplayIllustration() => showIllustration ? illustration : null;

    public int GetSkinCount() => skins.Count + 1;

    public string GetSkinIcon(int skinIndex) => Skin(skinIndex)?.slotIcon ?? slotIcon;

    public string GetSlotIcon(int skinIndex) => GetSkinIcon(skinIndex);

    public string GetSkinPrefab(int skinIndex) => Skin(skinIndex)?.prefab ?? prefab;

    public int GetSkinUnlockPrice(int skinIndex) => Math.Max(0, Skin(skinIndex)?.unlockPrice ?? 0);

    public bool IsSkinPurchaseDisabled(int skinIndex) => Skin(skinIndex)?.purchaseDisabled ?? false;

    PlayerSkinData? Skin(int index) => index > 0 && index <= skins.Count ? skins[index - 1] : null;
}

/// <summary>Another look of a hero. What is missing is taken from the hero.</summary>
public sealed class PlayerSkinData
{
    public string? slotIcon;
    public string? prefab;
    public int unlockPrice;
    public bool purchaseDisabled;
}
