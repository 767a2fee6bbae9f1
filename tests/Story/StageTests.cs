/*
 * Plays random scripts in an engine without a window and compares what the stage shows at two
 * moments. Happen builds the events from a seeded Random, and the script sets the variable "seen"
 * to 1 after them and to 2 behind a new step or a skipped page. Play runs the engine up to each
 * moment and describes the scene as text, so equal texts mean that the reader has set the stage up
 * again correctly.
 */
using System.Globalization;
using Storvane.Host;
using Storvane.Player;
using Xunit;

namespace Storvane.Samples.Story.Tests;

/// <summary>Whatever happens in a script, the next step begins with the same picture, and so does a page behind pages that are left out.</summary>
public sealed class StageTests
{
    private static readonly string[] Names = ["cat", "dog", "fly"];

    /// <param name="way">To the next step, or to a page past others, on which all sorts of things happen.</param>
    [Theory]
    [InlineData("== b")]
    [InlineData("Jump a/on\n-- unseen\n{0}\nJump a/on\n-- on")]
    public void TheStageStaysAsItIs(string way)
    {
        // The seed alone decides the events, so the number in a failure message is enough to play
        // the same script again.
        for (var seed = 0; seed < 300; seed++)
        {
            var random = new Random(seed);
            // A way without {0} drops the second batch of events. It is drawn after the first
            // batch, so both ways begin alike for a seed.
            var script = $"""
                == a
                Expression luck=1
                {string.Join('\n', Names.Select(name => $"AddObject {name} {name}"))}
                {Happen(random)}
                Expression seen=1
                +1
                {string.Format(way, Happen(random))}
                +1
                Expression seen=2
                +1
                """;
            var (before, after) = Play(script);
            Assert.True(before == after, $"{seed}:\n{script}\n\nwas\n{before}\nbut is\n{after}");
        }
    }

    /// <summary>
    /// The pause of 0.3 outlasts the longest motion below, 0.2, so each event has ended before the
    /// next.
    /// </summary>
    private static string Happen(Random random) =>
        string.Join('\n', Enumerable.Range(0, random.Next(1, 12)).Select(_ => $"{HappenOnce(random)}\n+0.3"));

    private static string HappenOnce(Random random)
    {
        string One(params string[] words) => words[random.Next(words.Length)];
        // Name and other can be the same object, which may then be told to follow itself.
        var (name, other, time, number) = (One(Names), One(Names), One("0", "0.2"), random.Next(1, 9));
        // All candidates are built before one is picked, so a new row changes what the seeds play.
        // An odd number gives the condition luck=1, which holds, an even one luck=0, which
        // doesn't. Clear brings all three back, because the reader refuses to move what isn't on
        // the stage.
        return One(
            $"AddObject {name} {name} \"luck={number % 2}\"", $"AddObject {name} {name}", $"RemoveObject {name}",
            $"Clear\n{string.Join('\n', Names.Select(name => $"AddObject {name} {name}"))}",
            $"ObjectTransition {name} type=PopLeft time={time}", $"ObjectTransition {name} type=PopLeft outTransition=true time={time}",
            $"MoveObjectXY {name} x={number} scale={number} time={time}", $"MoveObjectID {name} {other} time={time}",
            $"MoveObjectID {name} {other} time=0.1\nMoveObjectXY {name} x={number} time=0.2",
            $"FollowObject {name} {other} time={time}\nMoveObjectXY {other} x={number} time={time}",
            $"CameraFollow {other} time={time}\nMoveObjectID {other} {name} time={time}",
            $"FlipObject {name}", $"PushObjectFront {name}",
            $"SetObjectVars {name} {One("eye", "ear")}={number}", $"SetObjectColor {name} r=0.{number} time={time}",
            $"MoveCameraXY x={number} time={time}", $"MoveCameraID {name} time={time}", $"CameraFollow {name} time={time}",
            $"CameraColor layers={One("far", "near", "far,near")} g=0.{number} time={time}");
    }

    /// <summary>What can be seen when the variable "seen" is 1, and when it is 2.</summary>
    private static (string Before, string After) Play(string script)
    {
        var engine = new Engine(new Input()) { Screen = (100, 100) };
        var scene = new Scene2D(engine, new WorldObject("world"));
        scene.SetCanvasSize(100, 100);
        scene.SetLayers([new() { name = "far", influence = 0.5f }, new() { name = "near" }]);
        scene.SetDescriptions([.. Names.Select(name => new AnchorNode.Description { id = name, layer = "near" })]);
        engine.RegisterModule(scene);
        engine.RegisterModule(new General(engine));
        engine.SetChapter(ScriptReader.Read("test", script, 0));
        engine.Load(null);
        // The engine only runs forwards, so moment 1 must be looked at first.
        return (LookAt("1"), LookAt("2"));

        string LookAt(string moment)
        {
            // Steps of 0.1 are shorter than the script's pauses of 1, so neither value is missed.
            while (engine.Variables.GetValueOrDefault("seen") != moment)
                engine.Update(0.1f);
            // Objects are listed by their order, so a change of who stands in front shows, but not
            // the order numbers themselves. Hidden objects count as absent.
            return string.Join('\n', scene.Objects.Where(placed => placed.Value.Visible).OrderBy(placed => placed.Value.Order)
                .Select(placed => string.Create(CultureInfo.InvariantCulture,
                    $"{placed.Key} {placed.Value.BasePlacement} {placed.Value.Transform.Flipped} {placed.Value.BaseTint} ")
                    + string.Join(' ', placed.Value.Variables.OrderBy(variable => variable.Key)))
                .Append(scene.Camera.BaseFraming.ToString())
                .Concat(scene.Layers.Select(layer => layer.BaseTint.ToString())));
        }
    }
}
