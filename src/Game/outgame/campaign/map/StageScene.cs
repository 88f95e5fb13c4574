using System.Numerics;
using Engine;

/// <summary>
/// The picture of the chosen stage: its place on the road, and the shadow of its boss behind it. For hard stages a
/// burning sun rises, and the picture sinks into the room that they need less below.
/// </summary>
public sealed class StageScene : Component
{
    const float SinkPart = 0.35f,
        DimSeconds = 0.2f,
        DimAlpha = 0.34f;

    /// <summary>Slides away when another stage is chosen, with the place on it.</summary>
    public required Box road;
    public required Image place;
    public required FigureImage boss;
    public required WorldMapCharacterImageSet hero;
    public required Group hellModeSun;

    /// <summary>Sinks for hard stages, which need less room below.</summary>
    public required Box world,
        bossPlace;
    public float sinking = 190,
        bossRise = 86,
        growth = 0.14f,
        away = 1300;

    readonly List<HellTint> _tints = [];
    float _hell,
        _target;
    Routine? _sliding;

    /// <summary>How far everything has sunk, from 0 to 1.</summary>
    public float Sunk { get; private set; }

    /// <summary>
    /// Raised whenever <see cref="Sunk"/> changes, so that the parts in front of the scene can sink with it.
    /// </summary>
    public event Action? Sinking;

    /// <param name="way">
    /// The side from which the next stage comes: 1 for the right, -1 for the left. With 0 it is there at once.
    /// </param>
    public void Show(StageType stage, int way)
    {
        _sliding?.Stop();
        if (way == 0 || !IsActive)
            Fill(stage);
        else
            _sliding = Run(
                PlaceSlide.Co_Change(
                    road,
                    away * way,
                    () => Fill(stage),
                    gone => boss.tint = Color.White.WithAlpha(1 - gone)
                )
            );
    }

    /// <summary>Fades between plain and burning sky, by real time.</summary>
    public void ShowHell(bool isHard)
    {
        float target = isHard ? 1 : 0;
        if (target == _target && Game.Tweens.Has(hellModeSun))
            return;
        Game.Tweens.Kill(hellModeSun);
        _target = target;
        // A hidden scene begins from 0 when it is seen again.
        if (IsActive && _hell != target)
            Game.Tweens.ValueTo(hellModeSun, () => _hell, SetHell, target, MathF.Abs(target - _hell))
                .With(Ease.Linear)
                .InRealTime();
    }

    /// <summary>Dims the scene behind the list of stages.</summary>
    public void Dim(bool isDim)
    {
        Group all = Object.Need<Group>();
        Game.Tweens.Kill(all);
        Game.Tweens.ValueTo(all, () => all.alpha, alpha => all.alpha = alpha, isDim ? DimAlpha : 1, DimSeconds)
            .InRealTime();
    }

    public void ShowHero() => hero.Apply(GameManager.Instance.currentPlayerType);

    protected override void Created() => Object.GetAllInChildren(_tints);

    protected override void Enabled()
    {
        Object.Need<Group>().alpha = 1;
        ShowHell(_target == 1);
    }

    protected override void Disabled()
    {
        Game.Tweens.Kill(hellModeSun);
        _target = 0;
        SetHell(0);
    }

    void Fill(StageType stage)
    {
        PlaceLook? look = PlaceLook.Find(stage);
        place.picture = look?.onMap;
        boss.picture = look?.bossOnMap;
        boss.Play("idle");
    }

    void SetHell(float part)
    {
        _hell = part;
        hellModeSun.alpha = part;
        foreach (HellTint tint in _tints)
            tint.Show(part);
        Sunk = Ease.Soft.At(Math.Min(1, part / SinkPart));
        world.Shift = new(0, -sinking * Sunk);
        bossPlace.Shift = new(0, bossRise * Sunk);
        bossPlace.Object.LocalScale = place.Object.LocalScale = new(1 + growth * Sunk);
        Sinking?.Invoke();
    }
}
