/// <summary>When a package is offered in the camp, and for how long.</summary>
public sealed class CampOffer
{
    /// <summary>The package that is offered before all others. Whoever has met it is offered the steps.</summary>
    public const string First = "limited_package_startadventure";

    /// <summary>
    /// Three packages that are sold one after the other, and have no end. They are offered under this name.
    /// </summary>
    public const string Steps = "step_up_06";

    public OfferMoment when;

    /// <summary>From which return, which stage or which number of stones on, depending on <see cref="when"/>.</summary>
    public int from = 1;

    /// <summary>How long the package is offered, from when the player first sees it.</summary>
    public int hours = 48;
}

public enum OfferMoment
{
    /// <summary>After the first summons, which are a lesson.</summary>
    HeroLesson,
    Return,
    StageCleared,

    /// <summary>In that stage or a later one.</summary>
    Fall,

    /// <summary>The player has too few catalyst stones for the next prize of a board.</summary>
    FewCatalystStones,

    /// <summary>The player has fewer crystal stones than the offer's number.</summary>
    FewCrystalStones,
    ShopOpened,
}
