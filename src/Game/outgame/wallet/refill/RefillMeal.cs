using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// The pictures and texts of the refill popup: how much satiety each food gives, and how the food flies into the gauge.
/// </summary>
public sealed class RefillMeal : Component
{
    const float HopSeconds = 0.3f,
        HopHeight = 160,
        GrowSeconds = 0.4f;

    /// <summary>Says how much satiety the run costs that the player wants to begin.</summary>
    public required Text need;

    /// <summary>The texts on the two buttons of the pot, of which only one is shown.</summary>
    public required Text forAd,
        forNothing;
    public required RefillFood gems,
        chocolate,
        preserved;

    /// <summary>The steam over the pot, which is shown while there is something in it.</summary>
    public required Image steam;
    public required Picture stew;
    public required FigureImage zeriz;

    /// <summary>The food that flies into the gauge.</summary>
    public required Image bite;
    public required SatietyGauge gauge;

    /// <summary>What is shown, so that texts are only written when something has changed.</summary>
    (int Chocolates, bool AreTimed, int Preserved)? _left;

    public void ShowPrice(int? price)
    {
        need.Object.IsOn = price is not null;
        need.Show("refill.need", price);
    }

    public void ShowGains(int ofPot, int ofGems, int ofChocolate, int ofPreservedFood)
    {
        gems.gain.Show("refill.gain", ofGems);
        chocolate.gain.Show("refill.gain", ofChocolate);
        preserved.gain.Show("refill.gain", ofPreservedFood);
        forAd.Show("refill.watch", ofPot);
        forNothing.Show("refill.eat_free", ofPot);
    }

    /// <summary>Shows how much the player has of the two foods that he carries.</summary>
    /// <param name="areTimed">Whether these chocolates expire. They are eaten before the others.</param>
    public void ShowFood(int chocolates, bool areTimed, int preservedFood)
    {
        if (_left == (chocolates, areTimed, preservedFood))
            return;
        _left = (chocolates, areTimed, preservedFood);
        chocolate.left.Show("refill.owned", AnimatedCurrencyDisplay.FormatNumber(chocolates));
        preserved.left.Show("refill.owned", AnimatedCurrencyDisplay.FormatNumber(preservedFood));
        ItemIDType shown = areTimed ? ItemIDType.TimedChocolate : ItemIDType.Chocolate;
        // The content has both.
        chocolate.food.picture = DataManager.Instance.ItemDB.GetItemByID((int)shown)!.itemIcon;
    }

    /// <summary>Shows the food flying into the gauge, before the popup closes.</summary>
    /// <param name="from">Null for the pot.</param>
    public IEnumerator Co_Eat(RefillFood? from)
    {
        zeriz.Play("cheer");
        Box flying = bite.Object.Need<Box>();
        bite.picture = from?.food.picture ?? stew;
        bite.Object.IsOn = true;
        flying.Shift = default;
        Game.Screens.Layout();
        Vector2 rest = flying.AreaOnCanvas.Middle,
            start = MiddleOf(from?.food ?? steam) - rest,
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
