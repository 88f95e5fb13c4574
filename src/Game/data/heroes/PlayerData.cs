using Engine;

/// <summary>A hero and its skins. It stands in the template's <see cref="Player"/>. Skin 0 is the hero's own look, skin 1 the first of <see cref="skins"/>.</summary>
[Folder("heroes")]
public sealed class PlayerData : ContentRecord, IPoolableData, IChecked
{
    public required PlayerType playerType;
    /// <summary>For us; players read a text.</summary>
    public string playerName = "";
    public int starGrade = 3;
    public bool showIllustration;
    public Picture? illustration;
    public required Picture slotIcon;
    public Picture? fragmentIcon;
    public required Template prefab;
    public List<PlayerSkinData> skins = [];

    public int PoolID => (int)playerType;
    public Template? PoolPrefab => prefab;

    public Picture? GetDisplayIllustration() => showIllustration ? illustration : null;

    public int GetSkinCount() => skins.Count + 1;

    public Picture GetSkinIcon(int skinIndex) => Skin(skinIndex) is { } skin ? skin.slotIcon ?? skin.picture ?? slotIcon : slotIcon;

    public Picture GetSlotIcon(int skinIndex) => GetSkinIcon(skinIndex);

    public Template GetSkinPrefab(int skinIndex) => Skin(skinIndex) switch
    {
        { prefab: { } own } => own,
        { picture: { } other } => prefab.With(other),
        _ => prefab,
    };

    public int GetSkinUnlockPrice(int skinIndex) => Math.Max(0, Skin(skinIndex)?.unlockPrice ?? 0);

    public bool IsSkinPurchaseDisabled(int skinIndex) => Skin(skinIndex)?.purchaseDisabled ?? false;

    public void Check(ContentCheck check)
    {
        for (int i = 0; i < GetSkinCount(); i++)
            if (GetSkinPrefab(i).Get<Player>()?.playerType != playerType) check.Mistake($"{GetSkinPrefab(i)} is no {playerType}", i == 0 ? nameof(prefab) : nameof(skins));
    }

    PlayerSkinData? Skin(int index) => index > 0 && index <= skins.Count ? skins[index - 1] : null;
}

/// <summary>Another look of a hero. What is missing is taken from the hero.</summary>
public sealed class PlayerSkinData
{
    public Picture? slotIcon;
    public Template? prefab;
    /// <summary>All that differs from the hero, where it has no <see cref="prefab"/> of its own.</summary>
    public Picture? picture;
    public int unlockPrice;
    public bool purchaseDisabled;
}
