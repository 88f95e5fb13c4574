using Engine;

/// <summary>A merchant behind her counter: the hero's purse, her goods, and what she says about them.</summary>
public sealed class NPCShopPopupUI : PopupUI
{
    const float DropSeconds = 0.22f,
        SecondsBetweenDrops = 0.06f,
        DropFrom = 90,
        NodSeconds = 0.25f,
        NodFrom = 0.94f;

    public required ShopSlotUI[] shopSlots;
    public required Text chatBallonSubNameText,
        chatBallonNameText,
        chatBallonText;
    public required Box balloon;
    public required Button rerollAdButton,
        rerollAdFreeButton,
        rerollGoldButton;
    public required Text rerollGoldCostText;

    /// <summary>While something is chosen, these replace the way out and the button that brings new goods.</summary>
    public required Button cancel,
        buy;

    public required PersonTalk talk;

    /// <summary>Said to a hero with too little gold.</summary>
    public required TextRecord insufficientGold;

    /// <summary>The merchant's name. <see cref="trade"/> says what she does.</summary>
    public required TextRecord ownName,
        trade;

    /// <summary>
    /// What the merchant has said when the hero came. Null once he has bought something: it may speak of his gold.
    /// </summary>
    Func<string>? _greeting;

    public override Button? WayBackForKeys => cancel.Object.IsOn ? cancel : closeButton;

    Talker Merchant => field ??= new(talk);

    public void Greet() => Speak(_greeting = Merchant.Greet());

    /// <summary>Nothing is chosen any more, or nothing can be said of it.</summary>
    public void GreetAgain() => Speak(_greeting ??= Merchant.Say(talk.browsing));

    public void TellOfNewGoods() => Speak(_greeting = Merchant.Say(talk.newGoods));

    public void Thank()
    {
        _greeting = null;
        Speak(Merchant.Say(talk.thanks));
    }

    public void Refuse() => Speak(insufficientGold);

    /// <summary>The merchant describes an item that a second tap would buy.</summary>
    /// <param name="blessing">The item as it would come, if it is a blessing.</param>
    public void Say(Item item, BlessInstance? blessing)
    {
        var (food, hero) = (item as ConsumableItem, GameManager.Instance.ActivePlayer);
        string? effect = hero is null ? null : food?.Foresee(hero);
        if (hero is not null && food?.WhyUseless(hero) is { } why)
            Speak(() => Game.Of<Texts>().Get(why));
        else if (blessing is not null)
            Speak(() => BlessingWords.Of(blessing));
        else if (item.localizedDescription is { } description)
            Speak(description);
        else
            GreetAgain();
        chatBallonNameText.Show(item.localizedName.Name);
        chatBallonSubNameText.Object.IsOn = effect is not null;
        chatBallonSubNameText.Value = effect ?? "";
    }

    /// <param name="price">The price of the chosen item; null when none is chosen.</param>
    public void Offer(int? price, bool isAffordable)
    {
        Button leave = closeButton!; // The shop's template has this button.
        // The way out takes the place of the button to cancel, so a double click there would leave the shop.
        if (price is null && cancel.Object.IsOn)
            EarlyPresses.KeepFrom(leave);
        leave.Object.IsOn = price is null;
        cancel.Object.IsOn = buy.Object.IsOn = price is not null;
        buy.Object.NeedInChildren<Text>().Show("zeriz.buy", price);
        buy.Object.Need<ButtonFace>().OnlyRefuses = !isAffordable;
    }

    /// <summary>With a chosen item, this only lays it back. Otherwise the player leaves the shop.</summary>
    public override void GoBack()
    {
        if (cancel.IsActive)
            cancel.Press();
        else
            base.GoBack();
    }

    /// <summary>Drops the goods onto their cushions, one after the other.</summary>
    public void ShowNewGoods()
    {
        for (int i = 0; i < shopSlots.Length; i++)
            shopSlots[i].Drop(DropFrom, i * SecondsBetweenDrops, DropSeconds);
    }

    protected override void OnOpen() => ShowNewGoods();

    /// <summary>The counter is hidden behind the board of blessings, or it would shine through.</summary>
    protected override void Update() =>
        contentRoot.Object.IsOn = UIManager.Instance.CurrentOpenPopup is not BlessBingoPopup;

    void Speak(TextRecord words) => Speak(() => Game.Of<Texts>().Of(words));

    void Speak(Func<string> words)
    {
        // The colours that mark a word are made for a dark ground.
        chatBallonText.WriteBy(() => BlessingInfoVisController.StripRichText(words()));
        chatBallonNameText.Show(ownName.Name);
        chatBallonSubNameText.Show(trade.Name);
        chatBallonSubNameText.Object.IsOn = true;
        Game.Tweens.Kill(balloon.Object);
        balloon.Object.LocalScale = new(NodFrom);
        balloon.Object.ScaleTo(1, NodSeconds).With(Ease.OutBack);
    }
}
