using Engine;

/// <summary>Lets the whole box of a button take presses, even where its picture doesn't reach.</summary>
public static class ButtonHitAreaUtility
{
    const string HitAreaName = "__FullRectHitArea";

    public static void EnsureFullRectHitArea(Button? button)
    {
        if (button is null)
            return;
        Image? area = button.Object.Find(HitAreaName)?.Get<Image>();
        if (area is null)
        {
            SceneObject made = new(HitAreaName, button.Object);
            made.Add(new Box { fill = new(0, 0, 0, 0) });
            area = made.Add(new Image { tint = Color.Clear });
            made.Place = 0;
        }
        area.catches = true;
    }
}
