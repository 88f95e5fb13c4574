using Engine;

/// <summary>Hazel's counter. <see cref="KarmaUIController"/> lays it, and knows the way out.</summary>
public sealed class KarmaShopPopup : PopupUI
{
    public override Button? WayBackForKeys => Object.Need<KarmaUIController>().WayBack;

    public override void GoBack() => Object.Need<KarmaUIController>().GoBack();
}
