using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Shows drawn equipment. A box lands, and each tap lights a star on it, the last one in the colour of the best piece.
/// Then the lid opens and the pieces fly out. These steps are planned when the popup opens, and taps play them.
/// </summary>
public sealed class EquipGachaResultPopup : SummonResultPopup
{
    const float MinStepIntervalSeconds = 0.5f,
        ShutInWide = 1.5f,
        StepBackSeconds = 0.25f;

    const int Steps = 3;

    /// <summary>Has a clip for each step. The clips say when a sound is heard.</summary>
    public required BoxClips boxAnimator;

    /// <summary>
    /// The box with Zeriz and the hero beside it. It is shown larger in a wide window as long as the box is shut.
    /// </summary>
    public required Box scene;
    public required Button confirmButton;
    public required Box buttons,
        hint;

    public required DrawnPieces pieces;
    public required BoxStars stars;
    public required Text retryCostText;

    /// <summary>The player's own hero, beside Zeriz.</summary>
    public required WorldMapCharacterImageSet hero;
    public required FigureImage zeriz;

    /// <summary>The steps that are still to come.</summary>
    readonly Queue<Step> _plan = [];
    List<EquipmentItem> _results = [];
    Routine? _steps;

    /// <summary>How far the colour rises: from 0 to <see cref="Steps"/>.</summary>
    int _best;

    /// <summary>Taps whose step has still to be played.</summary>
    int _taps;

    // Other code knows these by the names below, though they lie in parts of the popup.
    public Box layout1 => pieces.layout1;
    public Box layout10 => pieces.layout10;
    public EquipmentSlotUI slot1 => pieces.slot1;
    public EquipmentSlotUI[] slots10 => pieces.slots10;
    public Image[] counterSlots => stars.counterSlots;
    public Box[] counterSparkFx => stars.counterSparkFx;
    public Color counterDisabledColor => stars.counterDisabledColor;
    public Color[] counterTierColors => stars.counterTierColors;

    /// <summary>The clips of the steps that are still to come.</summary>
    public IEnumerable<string> Plan => _plan.Select(static step => step.Clip);

    protected override bool IsSingle => _results.Count == 1;

    /// <summary>Not in a lesson, which goes on with something else.</summary>
    protected override bool CanDrawAgain => !TutorialManager.Instance.IsTutorialActive;
    protected override Box Buttons => buttons;
    protected override Button LeaveButton => confirmButton;
    protected override Text Price => retryCostText;

    /// <param name="results">Ignored without any.</param>
    public void ShowResults(List<EquipmentItem>? results)
    {
        if (results is not { Count: > 0 })
            return;
        InitializeIfNeeded();
        StopSteps();
        // The best one flies last, to the place above all others.
        _results = [.. results.OrderBy(static piece => piece.baseRarity).ThenBy(static piece => piece.isSRank)];
        _best = Math.Min((int)_results[^1].baseRarity, Steps);
        SetReady(false);
        screenClickButton.Object.IsOn = skipButtonRoot.Object.IsOn = true;
        stars.Darken();
        pieces.Show(_results);
        MakePlan();
        ShowPrice();
        hero.Apply(SaveLoadDataManager.Instance.GetSavedPlayerType());
        zeriz.Play("idle");
        FitShutBox();
        boxAnimator.Play("start");
        Sfx.PlayUI(SfxId.UI_EquipGacha_BoxSpawn);
        Open();
    }

    protected override void Created()
    {
        base.Created();
        screenClickButton.Authored += Tap;
        confirmButton.Authored += Close;
        boxAnimator.Raised += Hear;
    }

    protected override void LateUpdate()
    {
        // The box waits for taps, and the window may change meanwhile.
        if (_plan.Count > 0)
            FitShutBox();
    }

    void StopSteps()
    {
        _steps?.Stop();
        _taps = 0;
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
        {
            int missing = _best - level;
            bool isRise = missing > 0 && (missing >= left || chance.Part() > 0.5f);
            if (isRise)
                level++;
            _plan.Enqueue(new(isRise ? "level-up" : "keep", level, isRise));
        }
        _plan.Enqueue(new($"open{_best}", _best, IsRise: false));
    }

    void Tap()
    {
        _taps++;
        if (_steps is not { HasEnded: false })
            _steps = Run(Co_Step());
    }

    /// <summary>Plays a step for each tap, but never faster than the steps can be seen.</summary>
    IEnumerator Co_Step()
    {
        while (_taps > 0 && _plan.Count > 0)
        {
            _taps--;
            Take(_plan.Dequeue());
            yield return Wait.RealSeconds(MinStepIntervalSeconds);
            // The last step of the plan opens the lid.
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
            Sfx.PlayUI(
                step switch
                {
                    { IsRise: false } => SfxId.UI_EquipGacha_UpgradeFail,
                    { Level: 1 } => SfxId.UI_EquipGacha_UpgradeSuccess1,
                    { Level: 2 } => SfxId.UI_EquipGacha_UpgradeSuccess2,
                    _ => SfxId.UI_EquipGacha_UpgradeSuccess3,
                }
            );
            stars.Light(step.Level, step.IsRise);
        }
        boxAnimator.Play(step.Clip);
    }

    protected override bool IsUnheard(int count) => SummonCalls.IsUnheard(EquipmentDraws.WishFor(count));

    /// <summary>Draws equipment for all slots, even after a draw for a single one.</summary>
    protected override async Task<Action> Draw(int count)
    {
        List<EquipmentItem>? drawn = await GachaManager.Instance.RequestAllGacha(count);
        return () => ShowResults(drawn);
    }

    protected override void LeaveToBuy() => Close();

    protected override void Skip()
    {
        if (_plan.Count > 0)
            Sfx.PlayUI(SfxId.UI_EquipGacha_BoxOpenTouch);
        StopSteps();
        Cheer();
        ShowScene(1);
        boxAnimator.PlayEnd($"open{_best}");
        SetReady(true);
    }

    void FitShutBox() => ShowScene(WhenWide.IsWide(Game.Screens) ? ShutInWide : 1);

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

    /// <summary>What the clips say. Some words are meant for one piece, some for several.</summary>
    void Hear(ClipEvent said)
    {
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
            case "shine-one" when IsSingle:
            case "shine-ten" when !IsSingle:
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultSlotShine);
                break;
            case "reveal-one" when IsSingle:
            case "reveal-ten" when !IsSingle:
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultItemReveal);
                break;
            case "buttons":
                Sfx.PlayUI(SfxId.UI_EquipGacha_ResultButtonsAppear);
                SetReady(true);
                break;
        }
    }

    readonly record struct Step(string Clip, int Level, bool IsRise);
}
