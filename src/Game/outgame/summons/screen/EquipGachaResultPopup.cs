using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// A box lands, and each tap lights a star on it: the colour of the last one is that of the best piece. Then the lid
/// opens and the pieces fly out. They are the player's since before the box came, so all of this can be skipped.
/// </summary>
public sealed class EquipGachaResultPopup : PopupUI
{
    const float MinStepIntervalSeconds = 0.5f,
        ShutInWide = 1.5f,
        StepBackSeconds = 0.25f,
        RiseSeconds = 0.25f,
        RiseWay = 280;

    const int Steps = 3;

    /// <summary>Its clips are called as the steps, and say when something is heard.</summary>
    public required BoxClips boxAnimator;

    /// <summary>
    /// The box and who stands around it. As long as it is shut, a wide window has room for them alone.
    /// </summary>
    public required Box scene;
    public required Button screenClickButton,
        skipButton,
        retryButton,
        confirmButton;
    public required Box skipButtonRoot,
        buttons,
        hint;

    public required DrawnPieces pieces;
    public required BoxStars stars;
    public required Text retryCostText,
        retryLabelText;

    /// <summary>In crystal stones.</summary>
    public int singlePullCost = 100,
        tenPullCost = 900;

    /// <summary>The player's own, beside Zeriz.</summary>
    public required WorldMapCharacterImageSet hero;
    public required FigureImage zeriz;

    readonly Queue<Step> _plan = [];
    List<EquipmentItem> _results = [];
    Routine? _steps;
    int _best,
        _taps;
    bool _isReady,
        _isDrawing;

    // Known by these names, though they lie in its parts.
    public Box layout1 => pieces.layout1;
    public Box layout10 => pieces.layout10;
    public EquipmentSlotUI slot1 => pieces.slot1;
    public EquipmentSlotUI[] slots10 => pieces.slots10;
    public Image[] counterSlots => stars.counterSlots;
    public Box[] counterSparkFx => stars.counterSparkFx;
    public Color counterDisabledColor => stars.counterDisabledColor;
    public Color[] counterTierColors => stars.counterTierColors;

    /// <summary>The lid is open, and all can be closed.</summary>
    public bool AreButtonsReady => _isReady;

    /// <summary>The steps that are still to come, as clips are called.</summary>
    public IEnumerable<string> Plan => _plan.Select(static step => step.Clip);

    int Cost => _results.Count == 1 ? singlePullCost : tenPullCost;

    public override void InitializeIfNeeded()
    {
        base.InitializeIfNeeded();
        ButtonHitAreaUtility.EnsureFullRectHitArea(retryButton);
        ButtonHitAreaUtility.EnsureFullRectHitArea(confirmButton);
    }

    /// <param name="results">At least one.</param>
    public void ShowResults(List<EquipmentItem>? results)
    {
        if (results is not { Count: > 0 })
            return;
        InitializeIfNeeded();
        StopSteps();
        // The best one flies last, to the place above all others.
        _results = [.. results.OrderBy(static piece => piece.baseRarity).ThenBy(static piece => piece.isSRank)];
        _best = Math.Clamp((int)_results[^1].baseRarity, 0, Steps);
        SetReady(false);
        screenClickButton.Object.IsOn = skipButtonRoot.Object.IsOn = true;
        stars.Darken();
        pieces.Show(_results);
        MakePlan();
        AgainPrice.Show(retryLabelText, retryCostText, _results.Count == 1, Cost);
        hero.Apply(SaveLoadDataManager.Instance.GetSavedPlayerType());
        zeriz.Play("idle");
        ShowScene(WhenWide.IsWide(Game.Screens) ? ShutInWide : 1);
        boxAnimator.Play("start");
        Sfx.PlayUI(SfxId.UI_EquipGacha_BoxSpawn);
        Open();
    }

    /// <summary>Nobody leaves by mistake before he has seen what came.</summary>
    public override void GoBack()
    {
        if (!_isReady)
            Skip();
        else if (!_isDrawing)
            Close();
    }

    /// <summary>What is being paid must be seen.</summary>
    public override void Close()
    {
        if (!_isDrawing)
            base.Close();
    }

    protected override void Created()
    {
        base.Created();
        screenClickButton.Authored += Tap;
        skipButton.Authored += Skip;
        confirmButton.Authored += Close;
        retryButton.Authored += () => DrawAgain().Watch("drawing again");
        boxAnimator.Raised += Hear;
    }

    protected override void Disabled()
    {
        base.Disabled();
        StopSteps();
        SetReady(false);
        _isDrawing = false;
    }

    void StopSteps()
    {
        _steps?.Stop();
        (_steps, _taps) = (null, 0);
        _plan.Clear();
    }

    /// <summary>
    /// Each of three steps raises the colour or keeps it, and at the end it is that of the best piece.
    /// </summary>
    void MakePlan()
    {
        IChance chance = Game.Of<IChance>();
        int level = 0;
        for (int left = Steps; left > 0; left--)
            if (_best > level && (_best - level >= left || chance.Part() > 0.5f))
                _plan.Enqueue(new("level-up", ++level));
            else
                _plan.Enqueue(new("keep", level));
        _plan.Enqueue(new($"open{_best}", _best));
    }

    void Tap()
    {
        if (_plan.Count == 0)
            return;
        _taps++;
        if (_steps is not { HasEnded: false })
            _steps = Run(Co_Step());
    }

    /// <summary>However fast somebody taps, each step is seen.</summary>
    IEnumerator Co_Step()
    {
        while (_taps > 0 && _plan.Count > 0)
        {
            _taps--;
            Take(_plan.Dequeue());
            yield return Wait.RealSeconds(MinStepIntervalSeconds);
            // That was the lid.
            if (_plan.Count == 0)
                screenClickButton.Object.IsOn = false;
        }
    }

    void Take(Step step)
    {
        if (_plan.Count == 0)
        {
            Sfx.PlayUI(SfxId.UI_EquipGacha_BoxOpenTouch);
            skipButtonRoot.Object.IsOn = false;
        }
        else
        {
            bool isRise = step.Clip == "level-up";
            Sfx.PlayUI(
                !isRise
                    ? SfxId.UI_EquipGacha_UpgradeFail
                    : step.Level switch
                    {
                        1 => SfxId.UI_EquipGacha_UpgradeSuccess1,
                        2 => SfxId.UI_EquipGacha_UpgradeSuccess2,
                        _ => SfxId.UI_EquipGacha_UpgradeSuccess3,
                    }
            );
            stars.Light(step.Level, isRise);
        }
        boxAnimator.Play(step.Clip);
    }

    void Skip()
    {
        if (_isReady)
            return;
        if (_plan.Count > 0)
            Sfx.PlayUI(SfxId.UI_EquipGacha_BoxOpenTouch);
        StopSteps();
        Cheer();
        ShowScene(1);
        boxAnimator.PlayEnd($"open{_best}");
        SetReady(true);
    }

    void ShowScene(float scale)
    {
        Game.Tweens.Kill(scene.Object);
        scene.Object.LocalScale = new(scale);
    }

    void Cheer()
    {
        hero.figure.Play("cheer");
        zeriz.Play("cheer");
    }

    void SetReady(bool isReady)
    {
        _isReady = isReady;
        if (isReady)
            screenClickButton.Object.IsOn = skipButtonRoot.Object.IsOn = false;
        buttons.Object.IsOn = isReady;
        // A lesson goes on where it wants to.
        retryButton.Object.IsOn = !TutorialManager.Instance.IsTutorialActive;
        LockButtons(!isReady);
        if (!isReady)
            return;
        Game.Tweens.Kill(buttons);
        Game.Tweens.Run(buttons, RiseSeconds, part => buttons.Shift = new Vector2(0, -RiseWay * (1 - part)))
            .With(Ease.OutBack)
            .InRealTime();
    }

    void LockButtons(bool areLocked) => retryButton.isPressable = confirmButton.isPressable = !areLocked;

    /// <summary>Of all slots, whatever was drawn before.</summary>
    async Task DrawAgain()
    {
        if (_isDrawing || !_isReady)
            return;
        if (AgainPrice.Stones < Cost)
        {
            Close();
            AgainPrice.IsTooDear(Cost);
            return;
        }
        _isDrawing = true;
        LockButtons(true);
        List<EquipmentItem>? drawn = null;
        try
        {
            drawn = await GachaManager.Instance.RequestAllGacha(_results.Count == 1 ? 1 : 10);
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
        AgainPrice.Show(retryLabelText, retryCostText, _results.Count == 1, Cost);
        ShowResults(drawn);
    }

    /// <summary>What the clips say. Some words are meant for one piece, some for several.</summary>
    void Hear(ClipEvent said)
    {
        bool isSingle = _results.Count == 1;
        switch (said.Raise)
        {
            case "land":
                Sfx.PlayUI(SfxId.UI_EquipGacha_BoxLand);
                break;
            case "prepare":
                Sfx.PlayUI(SfxId.UI_EquipGacha_BoxOpenPrepare);
                break;
            case "burst":
                Cheer();
                scene.Object.ScaleTo(1, StepBackSeconds);
                Sfx.PlayUI(SfxId.UI_EquipGacha_BoxOpenBurst);
                break;
            case "appear":
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultBoxAppear);
                break;
            case "shine-one" when isSingle:
            case "shine-ten" when !isSingle:
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultSlotShine);
                break;
            case "reveal-one" when isSingle:
            case "reveal-ten" when !isSingle:
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultItemReveal);
                break;
            case "buttons":
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultButtonsAppear);
                SetReady(true);
                break;
        }
    }

    readonly record struct Step(string Clip, int Level);
}
