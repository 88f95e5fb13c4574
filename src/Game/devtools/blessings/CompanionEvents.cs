using System.Numerics;
using Engine;

/// <summary>Events that companions of the hero react to, each on a number key.</summary>
public sealed class CompanionEvents : Tryout
{
    const int Column = 4,
        Row = 6;

    public required Template altar;
    public required AttackData shot;

    SceneObject? _altar;

    SparringRoom Gallery => Object.Need<SparringRoom>();

    protected override void Started()
    {
        On("raise an altar", Key.Digit6, RaiseAltar);
        On("shoot at the hero", Key.Digit7, () => ShootAt(Gallery.Hero));
        On("use the skill", Key.Digit8, () => Gallery.Hero.AttackSystem.onActiveSkillComplete?.Invoke());
        On("charge the skill", Key.Digit9, () => Gallery.Hero.thisController.AddChargeProgress(0.5f));
    }

    void RaiseAltar()
    {
        if (_altar is not null)
            return;
        _altar = altar.Copy(Gallery.Room.Object);
        _altar.Position = new(Column, Row);
        _altar.Need<Alter>().Initialize(GridRepository.Instance.GetGridAt(Column, Row));
        EventManager.Instance.OnRoomEnter?.Invoke(Gallery.Room.roomData);
    }

    /// <summary>Lets the foe to the right of the hero shoot at him, if there is one.</summary>
    void ShootAt(Player hero)
    {
        if (
            GridRepository.Instance.GetRightGrid(hero.ThisGrid)?.GridEntity
            is not Enemy { AttackSystem: var attacks } foe
        )
            return;
        Vector3 place = new(hero.Object.Position, 0);
        attacks.CreateModuleExecutor(shot, foe, hero.Object, place, place + 3 * Vector3.UnitX);
    }
}
