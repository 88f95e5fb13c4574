using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// The stalk shows the way to the next gift: a leaf for each of the twenty levels, green up to the player's own, and
/// his hero on the last green one. After each gift it begins anew.
/// </summary>
public sealed class AstraStalk : Component
{
    const int Leaves = AstraLevels.ForGift;
    const float HopSeconds = 0.25f,
        HurrySeconds = 0.12f,
        HopHeight = 70,
        SinkSeconds = 0.6f,
        SwaySeconds = 5,
        BudScale = 0.2f,
        SunkScale = 0.02f;

    public required Picture lit,
        dark;
    public required Box growth,
        climber;
    public required FigureImage hero;
    public required Text total;

    /// <summary>Where the hero stands before the first leaf, and where on a leaf.</summary>
    public Vector2 foot = new(-110, -6),
        onLeaf = new(28, 22);

    readonly Image[] _leaves = new Image[Leaves];

    /// <param name="isRoundDone">
    /// Only matters on the level of a gift: all leaves are green while the player still has to take it, and dark
    /// afterwards.
    /// </param>
    public void Begin(int level, bool isRoundDone)
    {
        // A developer may open the screen without a hero.
        if (GameManager.Instance.ActivePlayer is { playerType: var type })
        {
            PlayerData record = DataManager.Instance.PlayerDB.GetPlayerByType(type)!; // Each hero has a record.
            hero.picture = record.GetFigure(SaveLoadDataManager.Instance.GetLocalSelectedSkinIndex(type));
        }
        hero.Play("idle");
        growth.Object.LocalScale = Vector2.One;
        int green = isRoundDone ? Leaves : level % Leaves;
        for (int i = 0; i < Leaves; i++)
            Paint(i, i < green);
        climber.Shift = PlaceOn(green);
        ShowLevel(level);
    }

    /// <summary>The next leaf turns green, and the hero hops onto it.</summary>
    public IEnumerator Co_Climb(int level, bool isInHurry)
    {
        int leaf = (level - 1) % Leaves;
        float seconds = isInHurry ? HurrySeconds : HopSeconds;
        Paint(leaf, isGreen: true);
        SceneObject grown = _leaves[leaf].Object;
        grown.LocalScale = new(BudScale);
        grown.ScaleTo(1, seconds * 0.6f).With(Ease.OutBack);
        ShowLevel(level);
        yield return Hop(PlaceOn(leaf + 1), seconds);
    }

    /// <summary>The stalk sinks into the ground and comes up again with dark leaves.</summary>
    public IEnumerator Co_Sink()
    {
        Hop(foot, SinkSeconds / 2);
        yield return growth.Object.ScaleTo(new Vector2(1, SunkScale), SinkSeconds / 2).With(Ease.InQuad);
        for (int i = 0; i < Leaves; i++)
            Paint(i, isGreen: false);
        yield return growth.Object.ScaleTo(1, SinkSeconds / 2).With(Ease.OutBack);
    }

    protected override void Created()
    {
        for (int i = 0; i < Leaves; i++)
            _leaves[i] = growth.Object.Find($"leaf{i + 1}")?.Get<Image>()
                ?? throw new InvalidOperationException($"{Object} has no leaf {i + 1}.");
    }

    protected override void LateUpdate() =>
        Object.LocalAngle = MathF.Sin((float)(Clock.RealTime / SwaySeconds % 1) * MathF.Tau) / 2;

    void Paint(int leaf, bool isGreen)
    {
        _leaves[leaf].picture = isGreen ? lit : dark;
        _leaves[leaf].Object.LocalScale = Vector2.One;
    }

    void ShowLevel(int level) => total.Value = AnimatedCurrencyDisplay.FormatNumber(level);

    /// <param name="leaf">Counted from 1; 0 is the ground.</param>
    Vector2 PlaceOn(int leaf)
    {
        if (leaf == 0)
            return foot;
        return _leaves[leaf - 1].Object.Need<Box>().at.Offset
            + new Vector2(_leaves[leaf - 1].mirror ? -onLeaf.X : onLeaf.X, onLeaf.Y);
    }

    Tween Hop(Vector2 to, float seconds)
    {
        Vector2 from = climber.Shift;
        Game.Tweens.Kill(climber);
        return Game
            .Tweens.Run(climber, seconds, part =>
                climber.Shift = Vector2.Lerp(from, to, part) + new Vector2(0, 4 * HopHeight * part * (1 - part))
            )
            .With(Ease.Linear);
    }
}
