using Engine;
using Xunit;

/// <summary>Nobody new knew what a condition does to him.</summary>
public sealed class FirstSufferingTests
{
    const string Poisoned = "중독: 한동안 체력이 줄고 공격도 약해져요!",
        Burning = "화상: 불이 꺼질 때까지 계속 아파요!";

    [Fact]
    public void Each_condition_says_once_what_it_does_and_never_two_at_once()
    {
        using GameDriver ground = GameDriver.Start("ground");
        SystemMessageUI words = ground.Open<PopupCanvasManager>().systemMessageUI;
        Player hero = ground.Put<Player>("warrior", 0, 0);
        Enemy foe = ground.PutTarget(2, 2);
        Suffer(foe, StatusType.Burn);
        ground.Run(0.2f);
        Assert.False(words.IsShowing);

        Suffer(hero, StatusType.Poison, StatusType.Burn);
        Assert.Equal([Poisoned], Read());
        Suffer(hero, StatusType.Poison, StatusType.Burn);
        Assert.Equal([Burning], Read());
        Suffer(hero, StatusType.Poison, StatusType.Burn);
        Assert.Empty(Read());

        void Suffer(Character who, params StatusType[] harms)
        {
            foreach (StatusType harm in harms)
                who.ConditionHandler.AddEffect(harm, 0, foe, this);
        }

        List<string> Read()
        {
            var read = new List<string>();
            for (int i = 0; i < 24; i++)
            {
                ground.Run(0.25f);
                if (words.IsShowing && read.LastOrDefault() != words.messageText.Value)
                    read.Add(words.messageText.Value);
            }
            return read;
        }
    }
}
