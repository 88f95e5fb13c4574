using Engine;

/// <summary>A hero's card tells his grade by its frame and its stars.</summary>
public static class CharacterCardVisuals
{
    static readonly Color _other = Color.White;
    static readonly IReadOnlyList<Color> _grades =
    [
        Color.Parse("#b9b9b9"),
        Color.Parse("#5fc8ff"),
        Color.Parse("#bc33ff"),
        Color.Parse("#ffdf60"),
        Color.Parse("#ff4436"),
    ];

    public static Color GetStarGradeColor(int grade) =>
        grade >= 1 && grade <= _grades.Count ? _grades[grade - 1] : _other;

    public static CardFrame? GetFrameSpriteForGrade(int grade, CharacterCardFrameSpriteSet? set) =>
        grade switch
        {
            3 => set?.epicFrame,
            4 => set?.legendFrame,
            5 => set?.mythFrame,
            _ => set?.normalFrame,
        };

    /// <summary>Each keeps its own opacity.</summary>
    public static void ApplyStarVisuals(SceneObject row, int grade)
    {
        for (int i = 0; i < row.Children.Count; i++)
        {
            row.Children[i].IsOn = i < grade;
            Image star = row.Children[i].Need<Image>();
            star.tint = GetStarGradeColor(grade).WithAlpha(star.tint.A);
        }
    }
}

/// <summary>What lies behind a hero's head, and the ledge before it.</summary>
public sealed class CardFrame
{
    public required Picture frame,
        front;
}

/// <summary>By grade.</summary>
[Folder("screens/heroes/frames")]
public sealed class CharacterCardFrameSpriteSet : ContentRecord
{
    public required CardFrame normalFrame,
        epicFrame,
        legendFrame,
        mythFrame;

    /// <summary>Of who isn't won yet, and of who could be.</summary>
    public required CardFrame shadow,
        ready;
}
