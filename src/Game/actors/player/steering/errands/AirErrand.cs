/// <summary>He strikes the air beside him, since the click was one blow too many.</summary>
sealed class AirErrand(PlayerController steering, Grid goal, Glance click) : Errand(steering, goal, click)
{
    protected override bool GoOnFrom(Grid cell) => StrikeAir(cell);
}
