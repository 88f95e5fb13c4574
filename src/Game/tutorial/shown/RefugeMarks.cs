using System.Numerics;
using Engine;

/// <summary>
/// Lights the cells beside a hero on which he is safe, while he charges in the red: new players believe that he can't
/// get away then. The first few times it comes before any blow, and says without words where to go.
/// </summary>
public sealed class RefugeMarks : Component
{
    const string Known = "refuge";
    const int TimesShown = 6;
    const float BeatSeconds = 0.5f,
        LeastAlpha = 0.5f;

    readonly List<Sprite> _marks = [];
    Player _hero = null!; // Set when it is created.
    bool _isShown;

    protected override void Created()
    {
        _hero = Object.NeedInParents<Player>();
        Object.GetAllInChildren(_marks, alsoInactive: true);
    }

    protected override void LateUpdate()
    {
        bool isWanted = _hero is { IsChargingActiveSkill: true, IsWarned: true, ThisGrid: not null };
        if (isWanted && !_isShown)
        {
            if (ToldBefore.Times(Known) >= TimesShown)
                return;
            ToldBefore.Keep(Known);
        }
        else if (!isWanted && !_isShown)
            return;
        _isShown = isWanted;
        float beat = (1 + MathF.Cos((float)Clock.Time / BeatSeconds * MathF.Tau)) / 2;
        for (int side = 0; side < _marks.Count; side++)
        {
            Sprite mark = _marks[side];
            Grid? cell = isWanted ? GridRepository.Instance.GetGridAt(_hero.ThisGrid!.pos + Grid.Sides[side]) : null;
            mark.Object.IsOn = cell is { IsTrapped: false, IsDoorway: false } && Refuge.IsAt(cell);
            if (cell is null)
                continue;
            mark.Object.Position = new(cell.x, cell.y);
            mark.tint = mark.tint.WithAlpha(float.Lerp(LeastAlpha, 1, beat));
        }
    }
}
