using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// What happens around the foods of the refill popup: it says how much satiety the run needs, and the food flies into
/// the gauge.
/// </summary>
public sealed class RefillMeal : Component
{
    const float HopSeconds = 0.3f,
        HopHeight = 160,
        GrowSeconds = 0.4f;

    /// <summary>Says how much satiety the run costs that the player wants to begin.</summary>
    public required Text need;
    public required FigureImage zeriz;

    /// <summary>The food that flies into the gauge.</summary>
    public required Image bite;
    public required SatietyGauge gauge;

    public void ShowPrice(int? price)
    {
        need.Object.IsOn = price is not null;
        need.Show("refill.need", price);
    }

    /// <summary>Shows the food flying into the gauge, before the popup closes.</summary>
    public IEnumerator Co_Eat(RefillFood eaten)
    {
        zeriz.Play("cheer");
        Box flying = bite.Object.Need<Box>();
        bite.picture = eaten.Bite;
        bite.Object.IsOn = true;
        flying.Shift = default;
        Game.Screens.Layout();
        Vector2 rest = flying.AreaOnCanvas.Middle,
            start = MiddleOf(eaten.food) - rest,
            end = MiddleOf(gauge) - rest;
        flying.Shift = start;
        yield return Game
            .Tweens.Run(bite, HopSeconds, part =>
                flying.Shift = Vector2.Lerp(start, end, part) + new Vector2(0, 4 * HopHeight * part * (1 - part))
            )
            .With(Ease.Linear);
        bite.Object.IsOn = false;
        yield return Wait.RealSeconds(GrowSeconds);
    }

    static Vector2 MiddleOf(Component part) => part.Object.Need<Box>().AreaOnCanvas.Middle;
}
