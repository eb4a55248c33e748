@echo off
rem Builds everything, judges its style and content, and runs every test and journey.
rem One stage that fails does not hide the others.
rem "test mail" builds quickly and runs only the tests and journeys with that word in the name of their file or folder.
setlocal
cd /d "%~dp0"
set first=%~1
if not defined first goto all
if "%first:~0,1%"=="-" goto all
call play.cmd quick test %first%
exit /b %errorlevel%

:all
call tools\prepare.cmd
if errorlevel 1 exit /b 1
dotnet build Sunmere.slnx -c Release -v q --nologo || exit /b 1
rem Tells play.cmd that nothing is left to build.
echo %date% %time% >src\sunmere\bin\built.txt
set sunmere=dotnet src\sunmere\bin\Release\net10.0\sunmere.dll
set failed=
dotnet format Sunmere.slnx --verify-no-changes --no-restore || call :fail format
dotnet test --solution Sunmere.slnx -c Release --no-build %* || call :fail tests
%sunmere% check || call :fail check
%sunmere% journey opening picture window --offscreen || call :fail pictures
rem Most players have one, this machine may not.
%sunmere% journey picture window --offscreen --card || call :fail card
%sunmere% journey tests\journeys || call :fail journeys
if not defined failed exit /b 0
echo FAILED:%failed%
exit /b 1

:fail
set failed=%failed% %1
