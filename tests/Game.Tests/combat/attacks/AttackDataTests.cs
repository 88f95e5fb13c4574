using System.Numerics;
using Xunit;

public sealed class AttackDataTests
{
    [Fact]
    public void An_attack_is_read_with_its_modules_and_merges_with_the_area_of_another()
    {
        using var folder = new PlantedContent(typeof(AttackData).Assembly);
        Content content = folder
            .With(
                "attacks/slash.json",
                """
                { "damageRate": 1.5, "cooldown": 0.4, "synergyTags": "Projectile",
                  "attackRanges": [{ "type": "WorldCross", "size": "3 1" }],
                  "onHitEffects": [{ "effectData": { "kind": "Nudge" }, "triggerType": "OnCriticalHit" }],
                  "comboSteps": [{ "timingIndex": 2, "eventAttackData": "wave" }] }
                """
            )
            .With(
                "attacks/wave.json",
                """
                { "damageRate": 2, "synergyTags": ["Area", "Summon"],
                  "colliderData": { "colliderShape": "Custom", "customShapeSize": "3 1" },
                  "targetingModule": { "kind": "Self" } }
                """
            )
            .Read();
        Assert.Empty(content.Mistakes);
        AttackData slash = content.Get<AttackData>("slash"),
            wave = content.Get<AttackData>("wave");
        Assert.Equal(
            (new Vector2Int(3, 1), wave, 100f),
            (slash.attackRanges[0].size, slash.comboSteps[0].eventAttackData, slash.onHitEffects[0].effectRate)
        );

        AttackData merged = AttackData.CreateKarmaMeleeAoEMerge(slash, wave);
        Assert.Equal(("slash_KarmaMeleeAoE_Runtime", 1.5f, 0.4f), (merged.Name, merged.damageRate, merged.cooldown));
        Assert.Equal(
            (wave.targetingModule, wave.synergyTags, true),
            (merged.targetingModule, merged.synergyTags, merged.colliderData.TreatsEntireRangeAsCenter())
        );
        Assert.Equal((null, AttackSynergyTag.Projectile), (slash.targetingModule, slash.synergyTags));
        Assert.Null(AttackData.CreateKarmaMeleeAoEMerge(slash, null));
    }

    [Theory]
    [InlineData(ColliderShapeType.Custom, 3, 1, true)]
    [InlineData(ColliderShapeType.Custom, 2, 2, false)]
    [InlineData(ColliderShapeType.Box, 1, 1, false)]
    public void A_strip_of_one_cell_is_all_centre(ColliderShapeType shape, float width, float height, bool expected) =>
        Assert.Equal(
            expected,
            new ColliderData
            {
                colliderShape = shape,
                customShapeSize = new Vector2(width, height),
            }.TreatsEntireRangeAsCenter()
        );

    public sealed class Nudge : BaseEffectModule
    {
        public override void Execute(EffectContext context) { }
    }

    public sealed class Self : BaseTargetingModule
    {
        public override TargetingResult? FindTargets(TargetingContext context) => null;
    }
}
