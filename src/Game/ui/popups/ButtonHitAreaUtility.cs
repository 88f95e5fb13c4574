using Engine;

/// <summary>Lets the whole box of a button take presses, even where its picture doesn't reach.</summary>
public static class ButtonHitAreaUtility
{
    const string HitAreaName = "__FullRectHitArea";

    public static void EnsureFullRectHitArea(Button? button)
    {
        if (button is null || button.Object.Find(HitAreaName) is not null)
            return;
        SceneObject area = new(HitAreaName, button.Object);
        area.Add(new Box { fill = new(0, 0, 0, 0) });
        area.Add(new Image { tint = Color.Clear });
        area.Place = 0;
    }
}
