using Engine;

/// <summary>
/// A cracked wall. One click lets the hero strike it until it is open (see <see cref="WallErrand"/>), but many expect
/// to click more often. With keys nobody does: each press is one blow.
/// </summary>
sealed record ClickedWall(Grid Goal) : ClickMeaning(Goal)
{
    public override bool IsBlow => true;

    public static ClickMeaning? Find(RoomClick click) =>
        SeenThings.At(click.Seen) is { GridEntity: Wall } wall ? new ClickedWall(wall) : null;

    /// <summary>
    /// Once he stands beside it, each click is one more blow, though the view has moved under the mouse. Also long
    /// after it has fallen: a step into the gap costs nothing, but the mouse may point at an elevator behind it by now.
    /// </summary>
    public override ClickMeaning? Again(RoomClick click) =>
        click.Foe is null && click.IsBeside(Goal) && !click.Hero.IsEndangered ? this : base.Again(click);

    public override Errand ErrandOf(PlayerController steering, Glance glance)
    {
        // A player who only strikes on can't have seen yet that it is open.
        bool isTooLate = Goal.IsFree && Game.Own<HeroBlows>().IsStillStrikingOn(Goal);
        return isTooLate ? new BlowErrand(steering, Goal, foe: null, glance) : new UseErrand(steering, Goal, glance);
    }
}
