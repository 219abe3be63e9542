using Stagix;
using Varnolo.Debug.Values;

namespace Varnolo.Debug.Qa;

/// <summary>Second names for members of the QA mode. A "probexable" is a component whose methods or fields testers can use while the game runs.</summary>
internal static class ProbexNames
{
    extension(ManualTestManager manager)
    {
        /// <summary>Whether testers can turn on the QA mode.</summary>
        public bool ShowQA
        {
            get => manager.IsAvailable;
            set => manager.IsAvailable = value;
        }

        /// <summary>Whether the QA mode is on.</summary>
        public bool EnableQAOptions
        {
            get => manager.IsOn;
            set => manager.IsOn = value;
        }

        /// <summary>Whether the list of methods that testers can call is open. Despite the name, this has nothing to do with the build.</summary>
        public bool ShowOnBuild
        {
            get => manager.IsListOpen;
            set => manager.IsListOpen = value;
        }

        public List<QAMethod> QaButtonMethods => manager.Buttons;

        public List<ProbexMethod> ProbexableMethods => manager.Methods;

        public void FindProbexables() => manager.FindMethods();
    }

    extension(QAMethod button)
    {
        public Stagelet Probexable => button.Script;

        public string Method => button.Id;
    }

    extension(ProbexMethod method)
    {
        public Stagelet Probexable => method.Component;
    }

    extension(TestField test)
    {
        public SceneObject Probexable => test.Component;
    }

    extension(ProbexTestScript)
    {
        /// <summary>Whether the script's button is shown in this frame. Drawn at random each time, to test a button that comes and goes.</summary>
        public static bool IsQABUttonValid => ProbexTestScript.ShowInHalfOfAllFrames();
    }
}
