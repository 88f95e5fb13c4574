using Audio.SFX;
using Engine;

/// <summary>Shows drawn fragments of heroes: a single hero steps out of his frame, or ten cards turn over.</summary>
public sealed class GachaResultPopup : SummonResultPopup
{
    const float CoverSeconds = 0.1f;

    /// <summary>Has the clips "normal" and "legend".</summary>
    public required BoxClips animator;
    public required Box layout1,
        layout10;
    public required FragmentCard[] slots10;
    public required Box buttonGroup;
    public required Text retryPriceText,
        nameText,
        countText;
    public required Image frame;
    public required WorldMapCharacterImageSet hero;

    /// <summary>The lights around the hero, in the colours of his frame.</summary>
    public required Image[] lights;
    public required Image nearLight;

    /// <summary>The frames by rarity, from common on, and the colours of the lights.</summary>
    public required Picture[] frames;
    public required Color[] colors,
        nearColors;

    /// <summary>Hides the first moment.</summary>
    public required Box cover;

    /// <summary>
    /// In seconds of the clip: until when the player can skip it, and to which moment that leads.
    /// </summary>
    public float skipButtonEndTime = 12,
        targetSkipTime = 12.8f;

    List<GachaManager.GachaResult> _results = [];
    double _coveredUntil;

    /// <summary>Whether the hero or the cards have appeared.</summary>
    bool _isSeen;
    bool _canDrawAgain;

    protected override bool IsSingle => _results.Count == 1;
    protected override bool CanDrawAgain => _canDrawAgain;
    protected override Box Buttons => buttonGroup;
    protected override Button LeaveButton => closeButton!; // Its file names one.
    protected override Text Price => retryPriceText;

    /// <param name="results">Ignored without any.</param>
    /// <param name="showRetry">False in a lesson.</param>
    public void ShowResults(List<GachaManager.GachaResult>? results, bool showRetry)
    {
        if (results is not { Count: > 0 })
            return;
        InitializeIfNeeded();
        _results = [.. results.OrderBy(static drawn => drawn.Amount)];
        _canDrawAgain = showRetry;
        _coveredUntil = Clock.RealTime + CoverSeconds;
        cover.Object.IsOn = skipButtonRoot.Object.IsOn = screenClickButton.Object.IsOn = true;
        _isSeen = false;
        SetReady(false);
        LayOut();
        ShowPrice();
        animator.Play(_results[^1].Rarity > ItemRarity.Rare ? "legend" : "normal");
        Open();
    }

    protected override void Created()
    {
        base.Created();
        // A press that comes before the hero is seen was still meant for the button that drew him.
        screenClickButton.Authored += () =>
        {
            if (_isSeen)
                Skip();
        };
        animator.Raised += Hear;
    }

    protected override void Update()
    {
        if (Clock.IsRealOver(_coveredUntil))
            cover.Object.IsOn = false;
        if (animator.Time >= skipButtonEndTime)
            skipButtonRoot.Object.IsOn = false;
    }

    protected override bool IsUnheard(int count) => SummonCalls.IsUnheard(HeroDraws.WishFor(count));

    protected override async Task<Action> Draw(int count)
    {
        List<GachaManager.GachaResult>? drawn = await GachaManager.Instance.RequestFragmentGacha(count);
        return () => ShowResults(drawn, showRetry: true);
    }

    void LayOut()
    {
        layout1.Object.IsOn = IsSingle;
        layout10.Object.IsOn = !IsSingle;
        GachaManager.GachaResult best = _results[^1];
        foreach (Image light in lights)
            light.tint = colors[(int)best.Rarity].WithAlpha(light.tint.A);
        nearLight.tint = nearColors[(int)best.Rarity].WithAlpha(nearLight.tint.A);
        // Fewer than ten take the last places.
        for (int i = 0; i < slots10.Length; i++)
            slots10[i].Show(IsSingle ? null : _results.ElementAtOrDefault(i - slots10.Length + _results.Count));
        if (!IsSingle)
            return;
        frame.picture = frames[(int)best.Rarity];
        hero.Apply(best.Hero, 0);
        nameText.Show(best.Title);
        countText.Show(best.Amount == 1 ? "summon.fragment" : "summon.fragments", best.Amount);
    }

    /// <summary>Jumps to the end of the clip. The sounds on the way aren't played.</summary>
    protected override void Skip()
    {
        animator.Play(animator.Playing, targetSkipTime);
        hero.figure.Play("cheer");
        SetReady(true);
    }

    /// <summary>What the clips say. Some words are meant for one hero, some for ten.</summary>
    void Hear(ClipEvent said)
    {
        switch (said.Raise)
        {
            case "reveal":
                Sfx.PlayUI(
                    _results[^1].Rarity > ItemRarity.Rare
                        ? SfxId.UI_EquipGacha_BoxOpenBurst
                        : SfxId.UI_EquipGacha_BoxOpenPrepare
                );
                break;
            case "legend":
                Sfx.PlayUI(SfxId.UI_EquipGacha_UpgradeSuccess3);
                break;
            case "shine-one" when IsSingle:
            case "shine-ten" when !IsSingle:
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultSlotShine);
                break;
            case "item-one" when IsSingle:
                _isSeen = true;
                hero.figure.Play("cheer");
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultItemReveal);
                break;
            case "item-ten" when !IsSingle:
                _isSeen = true;
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultItemReveal);
                break;
            case "buttons":
                // After a skip, the buttons are there already.
                if (AreButtonsReady)
                    break;
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultButtonsAppear);
                SetReady(true);
                break;
        }
    }
}
