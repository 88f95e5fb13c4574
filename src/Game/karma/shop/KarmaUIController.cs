using Audio.SFX;
using Engine;
using OutGame.Ads;

/// <summary>
/// Hazel's shop. Goods that the player touches rise while she says what they do; a second touch buys them.
/// <see cref="KarmaCounter"/> decides what lies on the counter.
/// </summary>
public sealed partial class KarmaUIController : Component
{
    const float TurnSeconds = 0.2f;

    public required KarmaShopPopup popup;
    public required OfferSlot[] slots;
    public float selectedIconScale = 1.2f;
    public required ChatBalloon chatBalloon;
    public required Button rerollButton,
        rerollAdFreeButton,
        reincarnateButton,
        selectCancelButton,
        purchaseButton;
    public required Text purchaseText,
        karmaText;
    public required Box purse;

    KarmaOffer? _selected;
    Tween? _turn;

    /// <summary>The button that lays back what is chosen, or leaves when nothing is.</summary>
    public Button WayBack => _selected is null ? reincarnateButton : selectCancelButton;

    KarmaManager Karma => field ??= KarmaManager.Instance;
    KarmaCounter Counter => field ??= new(Karma);

    public void Open()
    {
        if (popup.IsOpen)
            return;
        // On the way out he may turn back to her.
        bool hasCome = Karma.SessionResetPending || Counter.Offers.Count == 0;
        Counter.Lay(slots.Length);
        Select(null, atOnce: true, hasCome);
        popup.Open();
        // A player who has gone through Hazel's words with a key would otherwise leave by pressing it once more.
        OfferSlot? first = Array.Find(slots, slot =>
            OfferOn(slot) is { IsThere: true } offer && offer.Cost <= Karma.CurrentKarmaPoints
        );
        if (first is not null)
            KeyCursor.Instance.Offer(first.buyButton);
    }

    /// <summary>Lays back what is chosen, or leaves when nothing is.</summary>
    public void GoBack()
    {
        if (_selected is not null)
            LayBack();
        else if (Counter.MayLeave)
            KarmaShopExit.Leave();
    }

    protected override void Created()
    {
        foreach (OfferSlot slot in slots)
            slot.buyButton.Clicked += () => Touch(slot);
        selectCancelButton.Clicked += LayBack;
        purchaseButton.Clicked += () =>
        {
            if (_selected is not null)
                Buy(_selected);
        };
        reincarnateButton.Clicked += KarmaShopExit.Leave;
        foreach (Button button in new[] { rerollButton, rerollAdFreeButton })
            button.Clicked += () => Reroll().Watch("new goods for an advertisement");
        Karma.OnKarmaChanged += KarmaChanged;
        Karma.OnShopStateChanged += ShopChanged;
    }

    protected override void Destroyed()
    {
        Karma.OnKarmaChanged -= KarmaChanged;
        Karma.OnShopStateChanged -= ShopChanged;
    }

    void KarmaChanged(int level)
    {
        if (popup.IsOpen)
            Refresh();
    }

    /// <summary>A change while the shop is closed lays the counter anew for the next visit.</summary>
    void ShopChanged()
    {
        if (popup.IsOpen)
            Refresh();
        else
            Counter.Clear();
    }

    KarmaOffer? OfferOn(OfferSlot slot)
    {
        // The one gift lies in the middle.
        int place = Array.IndexOf(slots, slot) - (KarmaCounter.IsGift ? slots.Length / 2 : 0);
        return place >= 0 && place < Counter.Offers.Count ? Counter.Offers[place] : null;
    }

    void Touch(OfferSlot slot)
    {
        if (OfferOn(slot) is not { } offer)
            return;
        if (offer == _selected)
            Buy(offer);
        else
        {
            Select(offer);
            // The second click of a double click would buy what nobody has read about yet.
            EarlyPresses.KeepFrom(slot.buyButton);
        }
    }

    void Buy(KarmaOffer offer)
    {
        if (offer.Cost > Karma.CurrentKarmaPoints)
        {
            chatBalloon.Refuse();
            return;
        }
        try
        {
            if (!Counter.TryBuy(offer))
            {
                // Another machine of the player may have taken the last one meanwhile.
                SystemMessages.Refuse("karma_shop_error");
                Refresh();
                return;
            }
            Sfx.PlayUI(SfxId.UI_Shop_HazelBuy);
            Select(null);
            int place = Array.FindIndex(slots, slot => OfferOn(slot) == offer);
            slots[place].PopUp();
            // The player may have pressed the button that has just gone.
            KeyCursor.Instance.Offer(slots[place].buyButton);
        }
        catch (Exception problem)
        {
            Log.Error("[karma] Hazel could not sell it", problem);
            SystemMessages.Refuse("karma_shop_error");
        }
    }

    /// <summary>Leads the keys back to the goods, since the way out now lies where the pressed button was.</summary>
    void LayBack()
    {
        // Nothing is chosen any more while the button turns away, and it can still be pressed.
        OfferSlot? chosen = Array.Find(slots, slot => _selected is not null && OfferOn(slot) == _selected);
        Select(null);
        if (chosen is not null)
            KeyCursor.Instance.Offer(chosen.buyButton);
    }

    /// <param name="hasCome">The player has just come to the counter.</param>
    void Select(KarmaOffer? offer, bool atOnce = false, bool hasCome = false)
    {
        bool hadNone = _selected is null,
            hasNone = offer is null;
        _selected = offer;
        foreach (OfferSlot slot in slots)
            slot.Raise(offer is not null && OfferOn(slot) == offer, selectedIconScale, atOnce);
        if (offer is not null)
            chatBalloon.Say(offer);
        else if (hasCome)
            chatBalloon.Greet(Counter.IsWorthALook);
        else
            chatBalloon.GoOn(Counter.IsWorthALook);
        if (atOnce)
        {
            _turn?.Kill();
            ShowButtons(1);
        }
        else if (hadNone != hasNone)
            TurnButtons();
        Refresh();
    }

    /// <summary>Turns between the way out and the buttons for the chosen goods.</summary>
    void TurnButtons()
    {
        _turn?.Kill();
        bool isTurned = false;
        _turn = Game
            .Tweens.Run(this, 2 * TurnSeconds, part =>
            {
                if (part >= 0.5f && !isTurned)
                {
                    isTurned = true;
                    ShowButtons(0);
                    // A press that comes before the new button is whole was meant for the old one in its place.
                    reincarnateButton.DeafUntil =
                        selectCancelButton.DeafUntil =
                        purchaseButton.DeafUntil =
                            Clock.RealTime + TurnSeconds;
                }
                Scale(Math.Abs(2 * part - 1));
            })
            .With(Ease.Linear);
    }

    void ShowButtons(float scale)
    {
        reincarnateButton.Object.IsOn = _selected is null;
        selectCancelButton.Object.IsOn = purchaseButton.Object.IsOn = _selected is not null;
        Scale(scale);
    }

    void Scale(float scale) =>
        reincarnateButton.Object.LocalScale =
            selectCancelButton.Object.LocalScale =
            purchaseButton.Object.LocalScale =
                new(scale);

    void Refresh()
    {
        int points = (int)Karma.CurrentKarmaPoints;
        // Whoever saw what he couldn't spend yet felt cheated.
        purse.Object.IsOn = !KarmaCounter.IsGift;
        ShowPoints(points);
        foreach (OfferSlot slot in slots)
            if (OfferOn(slot) is { } offer)
                slot.Show(offer, offer.Cost <= points);
            else
                slot.Object.IsOn = false;
        bool mayReroll = !KarmaCounter.IsGift && !Counter.WasRerolled;
        rerollButton.Object.IsOn = mayReroll && ShopManager.Ads is not null;
        rerollAdFreeButton.Object.IsOn = mayReroll && ShopManager.Ads is null;
        reincarnateButton.isPressable = Counter.MayLeave;
        purchaseButton.isPressable = _selected is not null;
        purchaseButton.Object.Need<ButtonFace>().OnlyRefuses = _selected?.Cost > points;
        if (_selected is not null)
            purchaseText.Show(_selected.Cost > 0 ? "hazel.buy" : "hazel.take", _selected.Cost);
    }

    /// <summary>The number swells, so that the player sees that he has paid.</summary>
    void ShowPoints(int points)
    {
        const float SwellSeconds = 0.3f,
            SwellBy = 0.35f;
        string before = karmaText.Value;
        karmaText.Value = AnimatedCurrencyDisplay.FormatNumber(points);
        if (!popup.IsOpen || karmaText.Value == before)
            return;
        Game.Tweens.Kill(karmaText);
        Game.Tweens.Run(karmaText, SwellSeconds, part => karmaText.Object.LocalScale = new(1 + SwellBy * (1 - part)));
    }

    async Task Reroll()
    {
        bool isEarned = await AdsManager.Earn(AdPlacement.ShopKarmaReroll);
        if (!isEarned || Counter.WasRerolled)
            return;
        Counter.Reroll(slots.Length);
        Select(null, atOnce: true);
    }
}
