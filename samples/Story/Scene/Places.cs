using Storvane.Player;
using static Storvane.Player.ImageNode.BlendMode;
using static Storvane.Samples.Story.Describe;

namespace Storvane.Samples.Story;

/// <summary>Everything that the script can put on the stage, by the names it uses.</summary>
internal static class Places
{
    /// <param name="texts">The words that stand on things in the scene: what is written on the letter.</param>
    public static Scene2DData Describe(string onTheLetter) => new()
    {
        width = Backdrop.ScreenWidth,
        height = Backdrop.ScreenHeight,
        layers =
        [
            new LayerDescription { name = Far, influence = .35f },
            new LayerDescription { name = Middle, influence = .7f },
            new LayerDescription { name = Near },
            new LayerDescription { name = Front, influence = 1.35f }
        ],
        descriptions =
        [
            Group("street",
                Backdrop("street-far.jpg", Far), Backdrop("street-middle.png", Middle),
                Backdrop("street-near.png", Near),
                Effect("rain", Front, 540, 1980)),
            Group("tram", Image("tram.png", Near, 170, 380, 760, 980)),
            Group("inside",
                Backdrop("inside.png", Middle),
                Image("straps.png", Near, -Story.Backdrop.MarginX, -Story.Backdrop.MarginY, Story.Backdrop.Width, Story.Backdrop.Height)),
            Group("letter",
                Variants("side", ("light", Image("letter-light.png", Near, 230, 900, 620, 440))),
                Image("letter.png", Near, 230, 900, 620, 440),
                new TextNode.Description { id = "address", text = onTheLetter, fontSize = 34, layer = Near, r = .35f, g = .25f, b = .25f }),

            Group("workshop",
                Backdrop("workshop-far.jpg", Far), Backdrop("workshop-middle.png", Middle),
                Effect("embers", Middle, WorkshopArt.Fire.X, 760, .5f),
                Backdrop("workshop-near.png", Front)),
            Group("lantern", Image("lantern.png", Near, 10, 760, 560, 760), Variants("state", ("lit", Image("lantern-lit.png", Near, 10, 760, 560, 760)))),
            Group("ember", Image("spark.png", Near, 480, 760, 160, 160, LinearDodge)),
            Group("climb", Backdrop("climb-far.jpg", Far), Backdrop("climb-middle.png", Middle)),

            Group("hill",
                Backdrop("hill-far.jpg", Far), Backdrop("hill-middle.png", Middle), Backdrop("hill-near.png", Near),
                Effect("petals", Front, 540, 1980)),
            Group("page", Backdrop("page.jpg", Near)),
            Group("lanterns",
                Image("rising-far.png", Far, -160, 300, 1400, 1900), Image("rising-near.png", Middle, -160, 200, 1400, 1900))
        ]
    };
}
