using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// A hero steps out of his frame, or ten cards turn over. They bring fragments that are the player's by then, so it can
/// be skipped.
/// </summary>
public sealed class GachaResultPopup : PopupUI
{
    const float CoverSeconds = 0.1f,
        RiseSeconds = 0.25f,
        RiseWay = 280;

    /// <summary>Its clips are "normal" and "legend".</summary>
    public required BoxClips animator;
    public required Box layout1,
        layout10;
    public required FragmentCard[] slots10;
    public required Button retryButton,
        skipButton,
        screenClickButton;
    public required Box skipButtonRoot,
        buttonGroup;
    public required Text retryPriceText,
        retryLabelText,
        nameText,
        countText;
    public required Image frame;
    public required WorldMapCharacterImageSet hero;

    /// <summary>Around the hero, in the colours of his frame.</summary>
    public required Image[] lights;
    public required Image nearLight;

    /// <summary>By rarity, from common on.</summary>
    public required Picture[] frames;
    public required Color[] colors,
        nearColors;

    /// <summary>Hides the first moment.</summary>
    public required Box cover;

    /// <summary>In crystal stones.</summary>
    public int singlePullCost = 100,
        tenPullCost = 900;

    /// <summary>
    /// Of the clip, in seconds: from the first on nothing is skipped any more, and skipping leads to the second.
    /// </summary>
    public float skipButtonEndTime = 12,
        targetSkipTime = 12.8f;

    List<GachaManager.GachaResult> _results = [];
    double _coveredUntil;
    bool _isSeen,
        _isReady,
        _isDrawing,
        _canDrawAgain;

    public bool AreButtonsReady => _isReady;
    int Cost => _results.Count == 1 ? singlePullCost : tenPullCost;

    public override void InitializeIfNeeded()
    {
        base.InitializeIfNeeded();
        ButtonHitAreaUtility.EnsureFullRectHitArea(retryButton);
        ButtonHitAreaUtility.EnsureFullRectHitArea(closeButton);
    }

    /// <param name="results">Ignored without any.</param>
    /// <param name="showRetry">False in a lesson.</param>
    public void ShowResults(List<GachaManager.GachaResult>? results, bool showRetry)
    {
        if (results is not { Count: > 0 })
            return;
        InitializeIfNeeded();
        (_results, _canDrawAgain, _coveredUntil) = (
            [.. results.OrderBy(static drawn => drawn.Amount)],
            showRetry,
            Clock.RealTime + CoverSeconds
        );
        cover.Object.IsOn = skipButtonRoot.Object.IsOn = screenClickButton.Object.IsOn = true;
        _isSeen = false;
        SetReady(false);
        LayOut();
        AgainPrice.Show(retryLabelText, retryPriceText, _results.Count == 1, Cost);
        animator.Play(_results[^1].Rarity > ItemRarity.Rare ? "legend" : "normal");
        Open();
    }

    /// <summary>What is being paid must be seen.</summary>
    public override void Close()
    {
        if (!_isDrawing)
            base.Close();
    }

    /// <summary>Nobody leaves by mistake before he has seen what came.</summary>
    public override void GoBack()
    {
        if (_isReady)
            Close();
        else
            Skip();
    }

    protected override void Created()
    {
        base.Created();
        skipButton.Authored += Skip;
        // Whoever has seen who it is presses to go on. Before that it was meant for the summons.
        screenClickButton.Authored += () =>
        {
            if (_isSeen)
                Skip();
        };
        retryButton.Authored += () => DrawAgain().Watch("drawing again");
        animator.Raised += Hear;
    }

    protected override void Update()
    {
        // Whatever else fails, nobody is left in the dark.
        if (cover.Object.IsOn && Clock.IsRealOver(_coveredUntil))
            cover.Object.IsOn = false;
        if (skipButtonRoot.Object.IsOn && animator.Time >= skipButtonEndTime)
            skipButtonRoot.Object.IsOn = false;
    }

    protected override void Disabled()
    {
        base.Disabled();
        SetReady(false);
        _isDrawing = false;
    }

    void LayOut()
    {
        bool isSingle = _results.Count == 1;
        (layout1.Object.IsOn, layout10.Object.IsOn) = (isSingle, !isSingle);
        GachaManager.GachaResult best = _results[^1];
        foreach (Image light in lights)
            light.tint = colors[(int)best.Rarity].WithAlpha(light.tint.A);
        nearLight.tint = nearColors[(int)best.Rarity].WithAlpha(nearLight.tint.A);
        // Fewer than ten take the last places.
        for (int i = 0; i < slots10.Length; i++)
            slots10[i].Show(isSingle ? null : _results.ElementAtOrDefault(i - slots10.Length + _results.Count));
        if (!isSingle)
            return;
        frame.picture = frames[(int)best.Rarity];
        if (best.Hero is { } drawn)
            hero.Apply(drawn, 0);
        else
            hero.Clear();
        nameText.Show(best.Title);
        countText.Show(best.Amount == 1 ? "summon.fragment" : "summon.fragments", best.Amount);
    }

    /// <summary>The sounds on the way stay unheard.</summary>
    void Skip()
    {
        if (_isReady)
            return;
        animator.Play(animator.Playing, Math.Max(targetSkipTime, animator.Time));
        hero.figure.Play("cheer");
        SetReady(true);
    }

    void SetReady(bool isReady)
    {
        _isReady = isReady;
        if (isReady)
            skipButtonRoot.Object.IsOn = screenClickButton.Object.IsOn = false;
        buttonGroup.Object.IsOn = isReady;
        retryButton.Object.IsOn = _canDrawAgain;
        LockButtons(!isReady);
        if (!isReady)
            return;
        Game.Tweens.Kill(buttonGroup);
        Game.Tweens.Run(buttonGroup, RiseSeconds, part => buttonGroup.Shift = new Vector2(0, -RiseWay * (1 - part)))
            .With(Ease.OutBack)
            .InRealTime();
    }

    void LockButtons(bool areLocked)
    {
        retryButton.isPressable = !areLocked;
        if (closeButton is not null)
            closeButton.isPressable = !areLocked;
    }

    async Task DrawAgain()
    {
        if (_isDrawing || !_isReady || AgainPrice.IsTooDear(Cost))
            return;
        _isDrawing = true;
        LockButtons(true);
        List<GachaManager.GachaResult>? drawn = null;
        try
        {
            drawn = await GachaManager.Instance.RequestFragmentGacha(_results.Count == 1 ? 1 : 10);
        }
        finally
        {
            _isDrawing = false;
            if (_isReady)
                LockButtons(false);
        }
        // Another scene may have come meanwhile.
        if (!IsAlive)
            return;
        AgainPrice.Show(retryLabelText, retryPriceText, _results.Count == 1, Cost);
        ShowResults(drawn, showRetry: true);
    }

    /// <summary>What the clips say. Some words are meant for one hero, some for ten.</summary>
    void Hear(ClipEvent said)
    {
        bool isSingle = _results.Count == 1;
        _isSeen |= said.Raise == (isSingle ? "item-one" : "item-ten");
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
            case "shine-one" when isSingle:
            case "shine-ten" when !isSingle:
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultSlotShine);
                break;
            case "item-one" when isSingle:
                hero.figure.Play("cheer");
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultItemReveal);
                break;
            case "item-ten" when !isSingle:
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultItemReveal);
                break;
            case "buttons":
                // Skipping was quicker.
                if (_isReady)
                    break;
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultButtonsAppear);
                SetReady(true);
                break;
        }
    }
}
