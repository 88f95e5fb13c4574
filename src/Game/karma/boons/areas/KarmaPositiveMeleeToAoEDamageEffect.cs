/// <summary>The hero's normal attack strikes an area.</summary>
public sealed class KarmaPositiveMeleeToAoEDamageEffect : KarmaPositiveEffect
{
    /// <summary>Only its area and its look count. All else comes from the hero's own attack.</summary>
    public required AttackData areaNormalAttack;

    public override void Begin(WorkingCard card)
    {
        KarmaManager karma = KarmaManager.Instance;
        var blows = new WideBlows(card.Hero, areaNormalAttack);
        card.Listen(
            () => karma.OnNormalAttackRebound += blows.Follow,
            () => karma.OnNormalAttackRebound -= blows.Follow
        );
        card.AtEnd(blows.End);
    }

    /// <inheritdoc cref="KarmaManager.RefreshMergeAfterNormalAttackRebound"/>
    public static void RefreshMergeAfterNormalAttackRebound(Player player) =>
        KarmaManager.Instance.RefreshMergeAfterNormalAttackRebound(player);

    /// <summary>
    /// The attacks that the hero has now, and beside them his own, so that these can come back, and so that another
    /// attack that he gets can be changed too.
    /// </summary>
    sealed class WideBlows
    {
        readonly Player _hero;
        readonly AttackData _area;
        readonly AttackData? _ownClaws;
        AttackData? _ownBlow,
            _wideBlow,
            _wideClaws;

        public WideBlows(Player hero, AttackData area)
        {
            (_hero, _area) = (hero, area);
            (_ownBlow, _ownClaws) = (hero.normalAttack, (hero as PlayerWolf)?.wolfAttack);
            Widen();
        }

        /// <summary>Lets another normal attack that the hero has got strike the same area.</summary>
        public void Follow(Player whose)
        {
            if (whose != _hero)
                return;
            // After being created again the hero still has the wide attack, which isn't his own.
            if (_hero.normalAttack != _wideBlow)
                _ownBlow = _hero.normalAttack;
            Widen();
        }

        public void End()
        {
            Forget();
            _hero.normalAttack = _ownBlow ?? _hero.normalAttack;
            if (_hero is PlayerWolf wolf)
                wolf.wolfAttack = _ownClaws ?? wolf.wolfAttack;
            // If the hero was created again in the meantime, only the wide attacks are registered.
            foreach (AttackData? own in new[] { _hero.normalAttack, _ownClaws })
                _hero.AttackSystem.RegisterAttack(AttackType.Action, own);
        }

        void Widen()
        {
            Forget();
            if (Register(_ownBlow) is { } blow)
                _hero.normalAttack = _wideBlow = blow;
            if (_hero is PlayerWolf wolf && Register(_ownClaws) is { } claws)
                wolf.wolfAttack = _wideClaws = claws;
        }

        AttackData? Register(AttackData? own)
        {
            AttackData? wide = AttackData.CreateKarmaMeleeAoEMerge(own, _area);
            _hero.AttackSystem.RegisterAttack(AttackType.Action, wide);
            return wide;
        }

        void Forget()
        {
            _hero.AttackSystem.UnRegisterAttack(AttackType.Action, _wideBlow);
            _hero.AttackSystem.UnRegisterAttack(AttackType.Action, _wideClaws);
            (_wideBlow, _wideClaws) = (null, null);
        }
    }
}
