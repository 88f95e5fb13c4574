/// <summary>The hero himself: a click stops him.</summary>
sealed record ClickedHero(Grid Goal) : ClickMeaning(Goal)
{
    public override bool IsBlow => false;

    public override Errand? ErrandOf(PlayerController steering, Glance glance) => null;
}
