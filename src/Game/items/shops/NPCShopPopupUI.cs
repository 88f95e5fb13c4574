using Engine;

/// <summary>A merchant behind her counter: the hero's purse, her goods, and what she says about them.</summary>
public sealed class NPCShopPopupUI : PopupUI
{
    const float DropSeconds = 0.22f, SecondsBetweenDrops = 0.06f, DropFrom = 90, NodSeconds = 0.25f, NodFrom = 0.94f, HeightOfNames = 92;

    public required ShopSlotUI[] shopSlots;
    public required Text chatBallonSubNameText, chatBallonNameText, chatBallonText, hint;
    public required Box balloon, wordsBox;
    public required Button rerollAdButton, rerollAdFreeButton, rerollGoldButton;
    public required Text rerollGoldCostText;

    /// <summary>What she says before anybody has chosen something.</summary>
    public required TextRecord greeting, thanks, insufficientGold;

    public void Greet() => Speak(greeting, isAboutGoods: false);
    public void Thank() => Speak(thanks, isAboutGoods: false);
    public void Refuse() => Speak(insufficientGold, isAboutGoods: false);

    /// <summary>About something that a second tap would buy.</summary>
    public void Say(TextRecord? description) => Speak(description ?? greeting, isAboutGoods: true);

    /// <summary>One after the other they are put on their cushions.</summary>
    public void ShowNewGoods()
    {
        for (int i = 0; i < shopSlots.Length; i++) shopSlots[i].Drop(DropFrom, i * SecondsBetweenDrops, DropSeconds);
    }

    protected override void OnOpen() => ShowNewGoods();

    void Speak(TextRecord words, bool isAboutGoods)
    {
        // The colours that mark a word are made for a dark ground.
        chatBallonText.WriteBy(() => BlessingInfoVisController.StripRichText(Game.Of<Texts>().Get(words.Name)));
        chatBallonNameText.Object.IsOn = chatBallonSubNameText.Object.IsOn = !isAboutGoods;
        wordsBox.Shift = new(0, isAboutGoods ? HeightOfNames : 0);
        hint.Object.IsOn = isAboutGoods;
        Game.Tweens.Kill(balloon.Object);
        balloon.Object.LocalScale = new(NodFrom);
        balloon.Object.ScaleTo(1, NodSeconds).With(Ease.OutBack);
    }
}
