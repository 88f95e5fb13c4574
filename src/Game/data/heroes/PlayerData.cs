using Engine;

/// <summary>
/// A hero and his skins, written in his template as the "entry" of its <see cref="Player"/>. Skin 0 is the hero's usual
/// look, skin 1 the first of <see cref="skins"/>.
/// </summary>
[Folder("heroes")]
public sealed class PlayerData : ContentRecord, IPoolableData, IChecked
{
    public required PlayerType playerType;

    /// <summary>Nothing reads it: screens show the text for his name.</summary>
    public string playerName = "";
    public int starGrade = 3;
    public bool showIllustration;

    /// <summary>Three times as large as he is in play.</summary>
    public Picture? illustration;

    /// <summary>His head on a card.</summary>
    public required Picture slotIcon;

    /// <summary>The picture of the hero's fragments. It is also the sign for how he fights.</summary>
    public Picture? fragmentIcon;
    public Picture? passiveIcon,
        activeIcon;
    public BlessSourceTag passiveSourceTags,
        activeSourceTags;

    /// <summary>One tag for each breakthrough.</summary>
    public List<BlessSourceTag> breakthroughSourceTags = [];
    public required Template prefab;
    public List<PlayerSkinData> skins = [];

    public int PoolID => (int)playerType;
    public Template? PoolPrefab => prefab;

    public Picture? GetDisplayIllustration() => showIllustration ? illustration : null;

    public int GetSkinCount() => skins.Count + 1;

    public Picture? GetIllustration(int skinIndex) => Skin(skinIndex)?.illustration ?? illustration;

    /// <summary>The hero as he walks through rooms.</summary>
    public Picture? GetFigure(int skinIndex) => GetSkinPrefab(skinIndex).Need<Sprite>().picture;

    public Picture GetSkinIcon(int skinIndex)
    {
        PlayerSkinData? skin = Skin(skinIndex);
        return skin?.slotIcon ?? skin?.picture ?? slotIcon;
    }

    /// <summary>Null for a look without a name of its own.</summary>
    public TextRecord? GetSkinTitle(int skinIndex) => Skin(skinIndex)?.title;

    public Picture GetSlotIcon(int skinIndex) => GetSkinIcon(skinIndex);

    public Template GetSkinPrefab(int skinIndex) =>
        Skin(skinIndex) switch
        {
            { prefab: { } own } => own,
            { picture: { } other } => prefab.With(other),
            _ => prefab,
        };

    public int GetSkinUnlockPrice(int skinIndex) => Math.Max(0, Skin(skinIndex)?.unlockPrice ?? 0);

    public bool IsSkinPurchaseDisabled(int skinIndex) => Skin(skinIndex)?.purchaseDisabled ?? false;

    public void Check(ContentCheck check)
    {
        if (!IsThisHero(prefab))
            check.Mistake($"{prefab} is no {playerType}", nameof(prefab));
        for (int i = 0; i < skins.Count; i++)
            if (skins[i].prefab is { } own && !IsThisHero(own))
                check.Mistake($"{own} is no {playerType}", nameof(skins), i);
    }

    bool IsThisHero(Template template) => template.Get<Player>()?.playerType == playerType;

    PlayerSkinData? Skin(int index) => index > 0 && index <= skins.Count ? skins[index - 1] : null;
}

/// <summary>Another look of a hero. Whatever the skin leaves out is taken from the hero himself.</summary>
public sealed class PlayerSkinData
{
    public Picture? slotIcon,
        illustration;
    public Template? prefab;

    /// <summary>For a skin without a <see cref="prefab"/>: the hero's own template, with this picture.</summary>
    public Picture? picture;

    /// <summary>Stands under the hero's name when the player gets this look, in place of the hero's title.</summary>
    public TextRecord? title;
    public int unlockPrice;
    public bool purchaseDisabled;
}
