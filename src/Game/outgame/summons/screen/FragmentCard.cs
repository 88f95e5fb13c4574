using Engine;

/// <summary>A hero's head and name in a frame that tells how many of his fragments came.</summary>
public sealed class FragmentCard : Component
{
    public required Image frame,
        head;
    public required Text count,
        heroName;
    public required RarityGlow glow;

    /// <summary>Tells what a fragment is for.</summary>
    public required Button touch;

    /// <summary>The frames by rarity, from common on.</summary>
    public required Picture[] frames;

    Item? _item;

    public void Show(GachaManager.GachaResult? drawn)
    {
        _item = drawn?.Item;
        Object.IsOn = drawn is not null;
        if (drawn is null)
            return;
        frame.picture = frames[(int)drawn.Rarity];
        head.picture = drawn.Item.itemIcon;
        count.Show("summon.times", drawn.Amount);
        heroName.Show(drawn.Title);
        glow.Show(drawn.Rarity);
    }

    protected override void Created() =>
        touch.Authored += () => PopupCanvasManager.Instance.OpenItemSubPopup(_item, touch.Object.Get<Box>());
}
