using Engine;

/// <summary>
/// Keeps the hero from wasting food that he only walks over, and remembers whether the player knows why he stops there.
/// </summary>
sealed class SparedFood(Player hero)
{
    /// <summary>A player who keeps pressing towards food for so long wants it.</summary>
    const float InsistsSeconds = 2;

    /// <summary>How long a player remembers why the hero has left food where it lies.</summary>
    const float ForgetsSeconds = 10;

    /// <summary>The food before which the hero has stopped last, and when.</summary>
    Grid? _cell;
    double _stoppedAt;

    /// <summary>Others walk over food that heals nothing, and leave it there.</summary>
    bool EatsInVain => ConsumableItem.HealsNothing(hero) && EventManager.Instance.OnConsumableItemAcquired is not null;

    /// <summary>
    /// A hero who would eat although it heals nothing stops before food until the player insists. But in a fight a step
    /// may be worth more than a meal. One blow too many never leads to what has only just come out of a pot.
    /// </summary>
    /// <param name="target">The cell with the food.</param>
    public bool StopsHero(Grid target) =>
        Game.Own<HeroBlows>().IsStillStrikingOn(target)
        || EatsInVain && !PlayerController.MayFight && !InsistsOn(target);

    /// <summary>Tells the player why the hero has stopped there, unless he still knows.</summary>
    public void TellWhy(Grid target)
    {
        if (!ConsumableItem.HealsNothing(hero) || IsKnown(target))
            return;
        (_cell, _stoppedAt) = (target, hero.Clock.RealTime);
        ConsumableItem.TellHealsNothing(hero);
    }

    /// <summary>The player knows why the hero has stopped there, and has pressed anew or for long.</summary>
    bool InsistsOn(Grid target) =>
        IsKnown(target)
        && (Game.Own<RestingHands>().HaveLookedUp(_stoppedAt) || hero.Clock.IsRealOver(_stoppedAt + InsistsSeconds));

    /// <summary>The hero has stopped there, and the player still knows why.</summary>
    bool IsKnown(Grid target) => _cell == target && !hero.Clock.IsRealOver(_stoppedAt + ForgetsSeconds);
}
