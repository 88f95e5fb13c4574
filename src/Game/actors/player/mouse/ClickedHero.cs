/// <summary>The hero himself: a click stops him.</summary>
sealed record ClickedHero(Grid Goal) : ClickMeaning(Goal)
{
    public override bool IsBlow => false;

    public override bool MeansSameOnTheWay => true;

    public override Errand? ErrandOf(PlayerController steering, Glance glance) => null;
}
